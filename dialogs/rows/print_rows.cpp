#include "dialogs/rows/print_rows.h"

#include <algorithm>

#include "control/control.h"
#include "dialogs/form/form.h"
#include "resources/texts.h"

namespace {

using enum print_rows::Id;
constexpr int kMostCharacters = 200;
constexpr const char* kHowToEnter =
    "Enter page numbers and/or page ranges separated by commas.\nFor example, 2,5,8-10";

constexpr DialogControl kTop[] = {
    dialog::label("Printer:").at(0, 0),
    dialog::label("", kPrinterName).at(0, 1).size(36),
    dialog::label("&Copies:").at(1, 0),
    dialog::edit(kCopies, ES_NUMBER).at(1, 1).size(5).keepSize(),
};
constexpr DialogControl kRange[] = {
    dialog::radio(kAllPages, "&All").at(0, 0, 1, 2),
    dialog::radio(kCurrentPage, "Curr&ent Page").at(1, 0, 1, 2),
    dialog::radio(kSomePages, "Pa&ges:").at(2, 0),
    dialog::edit(kPages).at(2, 1),
    dialog::label(kHowToEnter).at(3, 0, 1, 2),
};
constexpr DialogControl kBottom[] = {
    dialog::label("P&rint:").at(0, 0),
    dialog::comboBox(kInclude).at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::panel(kTop).at(0, 0),
    dialog::group("Page Range", kRange).at(1, 0),
    dialog::panel(kBottom).at(2, 0),
    dialog::check(kToFile, "Print to Fi&le").at(3, 0),
    dialog::check(kCollate, "Collate Cop&ies").at(4, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kPrinter, "Prin&ter..."),
                                      dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Print", kControls, kButtons};

using Request = PZVT_PRINTREQUEST;
constexpr forms::Radio kRanges[] = {
    {kAllPages, Request::All}, {kCurrentPage, Request::Current}, {kSomePages, Request::Pages}};
constexpr forms::Option kIncluded[] = {
    {"All Pages in Range", Request::Every}, {"Even Pages", Request::Even}, {"Odd Pages", Request::Odd}};
constexpr forms::Field<Request> kFields[] = {
    {forms::Count{kCopies}, &Request::copies},
    {forms::Radios{kRanges}, &Request::range},
    {forms::Text{kPages, kMostCharacters}, &Request::pages},
    {forms::Choice{kInclude, kIncluded}, &Request::include},
    {forms::Check{kToFile}, &Request::toFile},
    {forms::Check{kCollate}, &Request::collate},
};

void ShowPrinter(HWND dialog, const Request& request) {
    const std::string& wanted = request.printer.dmDeviceName;
    const std::string name = wanted.empty() ? GetDefaultPrinter() : wanted;
    SetDlgItemText(dialog, kPrinterName, name.empty() ? "PDF file" : name);
}

void Open(const forms::Place& place, Request& request) {
    ShowPrinter(place.dialog, request);
    EnableWindow(GetDlgItem(place.dialog, kCurrentPage), request.showsPages);
}

int RefusePages(HWND dialog, Request& entered) {
    if (entered.range != Request::Pages || zveIsPageRange(entered.pages)) return 0;
    MessageBox(dialog, kHowToEnter, "Print", MB_ICONEXCLAMATION);
    return kPages;
}

bool Use(HWND dialog, Request& entered, int control, unsigned notification) {
    if (control == kPages && notification == EN_CHANGE) forms::Radios{kRanges}.show({dialog}, Request::Pages);
    if (control != kPrinter) return false;
    DEVMODE chosen = entered.printer;
    chosen.dmCopies = std::max(entered.copies, 1);
    chosen.dmCollate = entered.collate;
    if (!ChoosePrinter(dialog, &chosen)) return false;
    entered.printer = chosen;
    entered.copies = chosen.dmCopies;
    entered.collate = chosen.dmCollate;
    ShowPrinter(dialog, entered);
    return true;
}

}  // namespace

bool pzvtPrintDialog(HWND owner, PZVT_PRINTREQUEST& request) {
    if (!forms::EditInDialog(
            kLayout,
            {.fields = kFields, .help = {kHelp, 163}, .open = Open, .refuse = RefusePages, .used = Use},
            owner, request))
        return false;
    request.copies = std::max(request.copies, 1);
    return true;
}

std::string pzvtPrintToFileName(HWND owner, const std::string& proposed) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = LoadString(zvResources(), texts::kPrintToFile);
    request.lpstrFilter = LoadString(zvResources(), texts::kPrintFiles) + "PDF (*.pdf)\t*.pdf\t";
    request.lpstrFile = proposed;
    request.Flags = OFN_OVERWRITEPROMPT;
    return GetSaveFileName(&request) ? request.lpstrFile : std::string();
}
