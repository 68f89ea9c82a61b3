/*
 * Lets a person set the measures and arrangement of labels, either in a dialog of its own or as a
 * page in a host's sheet, with the same controls and the same form behind both. Open fills the
 * list of stocks, LoadStock replaces the record when another one is picked, and Refuse turns down
 * labels without height or width. The dialog for a new object differs from that for an existing
 * one only in starting from the first stock.
 */
#include "dialogs/presentation/label_options.h"

#include <algorithm>

#include "painter/object/measures.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

using enum label_options::Id;
// In thousandths of the unit, so 32 inches or 32 centimetres.
constexpr int kLongest = 32000;

constexpr DialogControl kSizes[] = {
    dialog::label("&Width:").at(0, 0),         dialog::edit(kWidth).at(0, 1).size(7),
    dialog::label("&Height:").at(0, 2),        dialog::edit(kHeight).at(0, 3).size(7),
    dialog::label("Labels &Across:").at(1, 0), dialog::edit(kAcross, ES_NUMBER).at(1, 1).size(7),
    dialog::label("&Down:").at(1, 2),          dialog::edit(kDown, ES_NUMBER).at(1, 3).size(7),
};
constexpr DialogControl kFeed[] = {
    dialog::radio(kContinuous, "Continuous Feed").at(0, 0),
    dialog::radio(kSheet, "Sheet Feed").at(1, 0),
};
constexpr DialogControl kOrder[] = {
    dialog::radio(kLeftToRight, "Left to R&ight").at(0, 0),
    dialog::radio(kTopToBottom, "T&op To Bottom").at(1, 0),
};
constexpr DialogControl kMargins[] = {
    dialog::label("&Top:").at(0, 0),
    dialog::edit(kTop).at(0, 1).size(7),
    dialog::label("&Bottom:").at(0, 2),
    dialog::edit(kBottom).at(0, 3).size(7),
    dialog::label("&Left:").at(1, 0),
    dialog::edit(kLeft).at(1, 1).size(7),
    dialog::label("&Right:").at(1, 2),
    dialog::edit(kRight).at(1, 3).size(7),
    dialog::label("Between Columns:").at(2, 0),
    dialog::edit(kAcrossSpacing).at(2, 1).size(7),
    dialog::label("Between Rows:").at(2, 2),
    dialog::edit(kDownSpacing).at(2, 3).size(7),
};
constexpr DialogControl kPredefined[] = {
    dialog::label("&Predefined Label:").at(0, 0),
    dialog::comboBox(kStock).at(0, 1).size(36),
    dialog::label("", kUnit).at(1, 1).size(36),
};
constexpr DialogControl kControls[] = {
    dialog::panel(kPredefined).at(0, 0, 1, 2),         dialog::group("Label", kSizes).at(1, 0, 1, 2),
    dialog::group("Margins", kMargins).at(2, 0, 1, 2), dialog::group("Paper", kFeed).at(3, 0),
    dialog::group("Arrangement", kOrder).at(3, 1),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDialog{"Specify Label Specifications", kControls, kButtons};
// The same title and controls without the dialog's own buttons, for use within a property sheet.
constexpr DialogTemplate kPage{kDialog.title, kControls};
const zvDialogResource kKnown{PZV_LABELPAGEID, kPage};

constexpr forms::Measure Length(int control) {
    // Zero is allowed here because margins and spacings may be nothing; for height and width
    // Refuse rules it out afterwards.
    return {control, 0, kLongest};
}
constexpr forms::Field<PZV_LABELSPEC> kFields[] = {
    {forms::Word{kStock}, &PZV_LABELSPEC::stock},
    {forms::Either{kSheet, kContinuous}, &PZV_LABELSPEC::sheetFeed},
    {forms::Either{kLeftToRight, kTopToBottom}, &PZV_LABELSPEC::leftToRight},
    {forms::Number{kAcross, 1}, &PZV_LABELSPEC::across},
    {Length(kAcrossSpacing), &PZV_LABELSPEC::acrossSpacing},
    {forms::Number{kDown, 1}, &PZV_LABELSPEC::down},
    {Length(kDownSpacing), &PZV_LABELSPEC::downSpacing},
    {Length(kTop), &PZV_LABELSPEC::top},
    {Length(kLeft), &PZV_LABELSPEC::left},
    {Length(kRight), &PZV_LABELSPEC::right},
    {Length(kBottom), &PZV_LABELSPEC::bottom},
    {Length(kHeight), &PZV_LABELSPEC::height},
    {Length(kWidth), &PZV_LABELSPEC::width},
};

int Refuse(HWND, PZV_LABELSPEC& entered) {
    // The result is the control to correct, or 0 if all is well. With both at zero the height is
    // named first.
    if (entered.height == 0) return kHeight;
    return entered.width == 0 ? int{kWidth} : 0;
}

void ShowUnit(HWND dialog, const PZV_LABELSPEC& spec) {
    // Whatever isn't thousandths of a centimetre is labelled as inches.
    SetDlgItemText(dialog, kUnit,
                   LoadString(zvResources(), spec.units == PZV_THOUSANDTHCENTIMETRE ? texts::kInCentimeters
                                                                                    : texts::kInInches));
}

bool LoadStock(HWND dialog, PZV_LABELSPEC& entered, int control, unsigned notification) {
    // The combo box sends other notifications too; only a new selection may overwrite what has
    // been typed.
    if (control != kStock || notification != CBN_SELCHANGE) return false;
    // Reading a stock replaces the whole record, typed measures included. The arrangement is the
    // person's own choice, so it is set aside and put back: top to bottom stays so under every
    // stock.
    const bool leftToRight = entered.leftToRight;
    entered = pzvReadLabelStock(entered.stock);
    entered.leftToRight = leftToRight;
    // The new stock may be measured in the other unit, so the text has to follow it.
    ShowUnit(dialog, entered);
    // The record no longer matches what the controls show, which the form learns from this result.
    return true;
}

void Open(const forms::Place& place, PZV_LABELSPEC& spec) {
    std::vector<std::string> stocks = pzvLabelStocks();
    // An object keeps the name of a stock that only others know.
    if (std::ranges::find(stocks, spec.stock) == stocks.end()) stocks.insert(stocks.begin(), spec.stock);
    forms::FillWords(place.dialog, kStock, stocks);
    ShowUnit(place.dialog, spec);
}

const forms::Form<PZV_LABELSPEC> kForm{
    .fields = kFields, .help = {kHelp, 117}, .open = Open, .refuse = Refuse, .used = LoadStock};

}  // namespace

bool pzvLabelSpecDialog(HWND owner, PZV_LABELSPEC& spec) {
    const std::vector<std::string> stocks = pzvLabelStocks();
    // What the caller passed is overwritten before the dialog opens, so after a cancel the record
    // holds the starting values and not the earlier ones. To start from existing values,
    // pzvEditLabelSpec is the one to call.
    spec = pzvReadLabelStock(stocks.empty() ? std::string() : stocks.front());
    return pzvEditLabelSpec(owner, spec);
}

bool pzvEditLabelSpec(HWND owner, PZV_LABELSPEC& spec) {
    return forms::EditInDialog(kDialog, kForm, owner, spec);
}

std::intptr_t PZV_PSXlabelDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
