#include "dialogs/form/form.h"
#include "generate/script_file.h"

namespace {

enum Id { kFile = 110, kBrowse, kCommon, kDates, kNumbers, kTexts, kEvents, kScripts, kSeveral };

constexpr DialogControl kContents[] = {
    dialog::check(kCommon, "&Common functions").at(0, 0),
    dialog::check(kDates, "&Date and time functions").at(1, 0),
    dialog::check(kNumbers, "&Number functions").at(2, 0),
    dialog::check(kTexts, "&String functions").at(3, 0),
    dialog::check(kEvents, "Client &events").at(0, 1),
    dialog::check(kScripts, "Client sc&ripts").at(1, 1),
    dialog::check(kSeveral, "&Version 4.0 browsers and later").at(2, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("&File name:").at(0, 0),
    dialog::edit(kFile).at(0, 1).size(40),
    dialog::button(kBrowse, "&Browse...").at(0, 2),
    dialog::group("Contents", kContents).at(1, 0, 1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok("&Generate"), dialog::cancel()};
constexpr DialogTemplate kLayout{"Generate JavaScript File", kControls, kButtons};

struct Order : ZVE_JSOPTIONS {
    std::string file;
};
constexpr forms::Field<Order> kFields[] = {
    {forms::Text{kFile}, &Order::file},
    {forms::Check{kCommon}, &Order::commonFunctions},
    {forms::Check{kDates}, &Order::datetimeFunctions},
    {forms::Check{kNumbers}, &Order::numberFunctions},
    {forms::Check{kTexts}, &Order::stringFunctions},
    {forms::Check{kEvents}, &Order::clientEvents},
    {forms::Check{kScripts}, &Order::clientScripts},
    {forms::Check{kSeveral}, &Order::version40},
};

bool Browse(HWND dialog, Order& order, int control, unsigned) {
    if (control != kBrowse) return false;
    OPENFILENAME request;
    request.hwndOwner = dialog;
    request.lpstrFilter = "JavaScript File (*.js)\t*.js\t";
    request.lpstrDefExt = "js";
    request.lpstrFile = order.file;
    request.Flags = OFN_OVERWRITEPROMPT;
    if (!GetSaveFileName(&request)) return false;
    order.file = request.lpstrFile;
    return true;
}

int Generate(HWND dialog, Order& order) {
    const std::string error = pzvGenerateScriptFile(order.file, order);
    if (error.empty()) return 0;
    MessageBox(dialog, error, kLayout.title, MB_ICONEXCLAMATION);
    return kFile;
}

}  // namespace

void pzvScriptFileDialog(HWND owner) {
    Order order;
    order.commonFunctions = true;
    forms::EditInDialog(kLayout, {.fields = kFields, .refuse = Generate, .used = Browse}, owner, order);
}
