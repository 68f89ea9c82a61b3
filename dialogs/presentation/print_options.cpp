/*
 * Edits the print settings of an object on a property page. A table of fields ties each control to
 * a member of PZV_PRINTSPEC; Open prepares what depends on the object and the printer, such as
 * unit captions and the lists of papers and sources, and Complete fills in the column settings
 * when the page is read.
 */
#include "dialogs/presentation/print_options.h"

#include <algorithm>

#include "host/host.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using enum print_options::Id;

constexpr DialogControl kMarginFields[] = {
    dialog::label("&Left:").at(0, 0),   dialog::edit(kLeft).at(0, 1).size(7),
    dialog::label("&Right:").at(0, 2),  dialog::edit(kRight).at(0, 3).size(7),
    dialog::label("&Top:").at(1, 0),    dialog::edit(kTop).at(1, 1).size(7),
    dialog::label("&Bottom:").at(1, 2), dialog::edit(kBottom).at(1, 3).size(7),
};
constexpr DialogControl kPaper[] = {
    dialog::label("&Orientation:").at(0, 0), dialog::comboBox(kOrientation).at(0, 1),
    dialog::label("&Size:").at(1, 0),        dialog::comboBox(kSize).at(1, 1).size(30),
    dialog::label("So&urce:").at(2, 0),      dialog::comboBox(kSource).at(2, 1),
};
// ES_NUMBER lets only digits be typed for the number of columns; the width is a measure and takes
// the ordinary field.
constexpr DialogControl kNewspaper[] = {
    dialog::label("A&cross:").at(0, 0),     dialog::edit(kAcross, ES_NUMBER).at(0, 1).size(7),
    dialog::label("&Width:").at(0, 2),      dialog::edit(kWidth).at(0, 3).size(7),
    dialog::label("(KXU)", kUnit).at(0, 4),
};
constexpr DialogControl kDisplay[] = {
    dialog::check(kPrint, "Pri&nt ").at(0, 0),
    dialog::check(kPreview, "Print Pre&view").at(0, 1),
};
constexpr DialogControl kDocument[] = {
    dialog::label("&Document Name:").at(0, 0),
    dialog::edit(kName).at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::panel(kDocument).at(0, 0),
    dialog::group("Margins in Korvex Units", kMarginFields, kMargins).at(1, 0),
    dialog::group("Paper", kPaper).at(2, 0),
    dialog::check(kPrompt, "&Prompt before printing").at(3, 0),
    dialog::group("Newspaper Columns", kNewspaper).at(4, 0),
    dialog::group("Display Buttons", kDisplay).at(5, 0),
};
constexpr DialogTemplate kLayout{"Print Specifications", kControls};
const zvDialogResource kKnown{PZV_PRINTPAGE, kLayout};

constexpr forms::Option kOrientations[] = {{"Default", 0}, {"Portrait", 2}, {"Landscape", 1}};
// The size and source choices carry no options here, because theirs depend on the printer and are
// added by Open.
constexpr forms::Field<PZV_PRINTSPEC> kFields[] = {
    {forms::Text{kName, 31}, &PZV_PRINTSPEC::documentName},
    {forms::Measure{kLeft}, &PZV_PRINTSPEC::marginLeft},
    {forms::Measure{kRight}, &PZV_PRINTSPEC::marginRight},
    {forms::Measure{kTop}, &PZV_PRINTSPEC::marginTop},
    {forms::Measure{kBottom}, &PZV_PRINTSPEC::marginBottom},
    {forms::Choice{kOrientation, kOrientations}, &PZV_PRINTSPEC::orientation},
    {forms::Choice{kSize}, &PZV_PRINTSPEC::paperSize},
    {forms::Choice{kSource}, &PZV_PRINTSPEC::paperSource},
    {forms::Check{kPrompt}, &PZV_PRINTSPEC::prompt},
    {forms::Count{kAcross}, &PZV_PRINTSPEC::columns},
    {forms::Measure{kWidth}, &PZV_PRINTSPEC::columnWidth},
    {forms::Check{kPrint}, &PZV_PRINTSPEC::buttons},
    {forms::Check{kPreview}, &PZV_PRINTSPEC::previewButtons},
};

// What every driver knows, and what only this printer has.
std::vector<PRINTERCHOICE> Papers() {
    std::vector<PRINTERCHOICE> papers;
    // The names of the common papers come from the resources, where the text of code n has the
    // number kPapers + n.
    for (int code = 1; code <= PZV_MOSTPAPERS; ++code)
        papers.push_back({code, LoadString(zvResources(), texts::kPapers + static_cast<unsigned>(code))});
    // Only codes above the common range are taken from the printer, so a paper it shares with that
    // range isn't offered twice.
    std::ranges::copy_if(GetPrinterPapers(""), std::back_inserter(papers),
                         [](const PRINTERCHOICE& paper) { return paper.code > PZV_MOSTPAPERS; });
    return papers;
}

// What the object asks for is offered also where this printer doesn't have it.
void List(HWND dialog, int control, std::vector<PRINTERCHOICE> choices, int wanted) {
    // Default has code 0, which is why a wanted 0 needs no entry of its own below.
    constexpr forms::Option kDefault[] = {{"Default", 0}};
    forms::FillChoice(dialog, control, kDefault);
    // The added entry has no name yet; the loop makes one out of its number.
    if (wanted != 0 && !std::ranges::count(choices, wanted, &PRINTERCHOICE::code))
        choices.push_back({wanted, {}});
    for (auto& [code, name] : choices) {
        const std::string number[] = {std::to_string(code)};
        // Serves the wanted code that was added above and also any choice that came with an empty
        // name.
        if (name.empty()) name = kxsysFormat(LoadString(zvResources(), texts::kUnknownPaper), number);
        forms::AddChoice(dialog, control, name, code);
    }
}

void Open(const forms::Place& place, PZV_PRINTSPEC& spec) {
    const HWND dialog = place.dialog;
    struct Unit {
        const char* margins;
        const char* sign;
    };
    constexpr Unit kUnits[] = {{"Margins in Korvex Units", "(KXU)"},
                               {"Margins in Pixels", "(pels)"},
                               {"Margins in Inches", "(in)"},
                               {"Margins in Centimeters", "(cmts)"}};
    // Units outside the table fall back to the first entry: with four entries, both -1 and 4 show
    // "(KXU)".
    const Unit& unit = kUnits[place.units >= 0 && place.units < std::ssize(kUnits) ? place.units : 0];
    SetDlgItemText(dialog, kMargins, unit.margins);
    SetDlgItemText(dialog, kUnit, unit.sign);
    // An older way to say that the printer is asked for.
    constexpr int kAsks = 3;
    if (spec.orientation == kAsks) spec.prompt = true;
    // Objects whose columns are set elsewhere, such as labels, show both fields but don't let them
    // be changed.
    for (const int control : {kAcross, kWidth})
        EnableWindow(GetDlgItem(dialog, control), spec.hasNewspaperColumns);
    // The lists are filled with the object's own codes in view, so its present paper and source
    // can be selected even if the printer lacks them.
    List(dialog, kSize, Papers(), spec.paperSize);
    List(dialog, kSource, GetPrinterSources(""), spec.paperSource);
}

// Corrects instead of refusing: it answers 0 in every case, which lets the entry through.
int Complete(HWND, PZV_PRINTSPEC& entered) {
    // At least one column, so an entry of 0 or less becomes 1. The width below depends on this
    // corrected number.
    entered.columns = std::max(entered.columns, 1);
    // A positive width is kept. With 3 columns and width 0 each gets the layout width, with 1
    // column the width becomes 0.
    if (entered.columnWidth <= 0) entered.columnWidth = entered.columns > 1 ? entered.layoutWidth : 0;
    return 0;
}

const forms::Form<PZV_PRINTSPEC> kForm{.fields = kFields, .help = {0, 107}, .open = Open, .refuse = Complete};

}  // namespace

std::intptr_t PZV_PSXpspecDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
