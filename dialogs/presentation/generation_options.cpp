#include "dialogs/presentation/generation_options.h"

#include "dialogs/presentation/wrap_height.h"

namespace {

using enum generation_options::Id;

constexpr DialogControl kTexts[] = {
    dialog::label("&Color:").at(0, 0),
    forms::colorBox(kTextColor).at(0, 1).size(24),
    dialog::label("&Border:").at(1, 0),
    dialog::comboBox(kTextBorder).at(1, 1),
};
constexpr DialogControl kColumns[] = {
    dialog::label("C&olor:").at(0, 0),
    forms::colorBox(kColumnColor).at(0, 1).size(24),
    dialog::label("Bo&rder:").at(1, 0),
    dialog::comboBox(kColumnBorder).at(1, 1),
};
constexpr DialogControl kWrap[] = {
    dialog::comboBox(kWrapHeight, CBS_DROPDOWN).at(0, 0),
    dialog::label("inches", kInches).at(0, 1),
    dialog::label("centimeters", kCentimetres).at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("Presentation &Style:").at(0, 0),      dialog::comboBox(kStyle).at(0, 1),
    dialog::label("Back&ground Color:").at(1, 0),        forms::colorBox(kBackground).at(1, 1).size(24),
    dialog::group("Text", kTexts).at(2, 0, 1, 2),        dialog::group("Column", kColumns).at(3, 0, 1, 2),
    dialog::label("&Wrap Height:", kWrapLabel).at(4, 0), dialog::panel(kWrap).at(4, 1),
};
constexpr DialogTemplate kLayout{"Generation Options", kControls};
const zvDialogResource kKnown{PZV_GENERATIONPAGE, kLayout};

constexpr std::string_view kBorders[] = {"None", "Underline", "Box", "Shadow Box", "3D Raised", "3D Lowered"};
constexpr forms::Field<PZV_GENOPTIONS> kFields[] = {
    {forms::Choice{kStyle}, &PZV_GENOPTIONS::style},
    {forms::Color{kBackground}, &PZV_GENOPTIONS::background},
    {forms::Color{kTextColor}, &PZV_GENOPTIONS::textColor},
    {forms::Word{kTextBorder, kBorders}, &PZV_GENOPTIONS::textBorder},
    {forms::Color{kColumnColor}, &PZV_GENOPTIONS::columnColor},
    {forms::Word{kColumnBorder, kBorders}, &PZV_GENOPTIONS::columnBorder},
    {forms::Word{kWrapHeight}, &PZV_GENOPTIONS::typedWrapHeight},
};

void ShowWrapHeight(HWND dialog, bool wraps) {
    const auto show = [&](int control, bool shown) {
        ShowWindow(GetDlgItem(dialog, control), shown ? SW_SHOW : SW_HIDE);
    };
    show(kWrapLabel, wraps);
    show(kWrapHeight, wraps);
    show(kInches, wraps && pzvIsImperial());
    show(kCentimetres, wraps && !pzvIsImperial());
}

void Open(const forms::Place& place, PZV_GENOPTIONS& options) {
    forms::FillChoice(place.dialog, kStyle, {});
    for (int style = 0; style < std::ssize(PZV_LOOKSTYLES); ++style)
        if (!options.offersFormAndGridOnly || style == PZV_FORMLOOK || style == PZV_GRIDLOOK)
            forms::AddChoice(place.dialog, kStyle, std::string(PZV_LOOKSTYLES[style]), style);
    forms::FillWords(place.dialog, kWrapHeight, pzvWrapHeights());
    ShowWrapHeight(place.dialog, options.shown == PZV_FORMLOOK);
}

void Keep(PZV_GENOPTIONS& options) {
    options.wrapHeight = pzvReadWrapHeight(options.typedWrapHeight, options.wrapHeight);
    options.looks[static_cast<std::size_t>(options.shown)] = options;
}

bool ChangeStyle(HWND dialog, PZV_GENOPTIONS& entered, int control, unsigned notification) {
    if (control != kStyle || notification != CBN_SELCHANGE) return false;
    Keep(entered);
    entered.shown = entered.style;
    static_cast<PZV_STYLELOOK&>(entered) = entered.looks[static_cast<std::size_t>(entered.shown)];
    ShowWrapHeight(dialog, entered.shown == PZV_FORMLOOK);
    return true;
}

int Complete(HWND, PZV_GENOPTIONS& entered) {
    Keep(entered);
    return 0;
}

const forms::Form<PZV_GENOPTIONS> kForm{
    .fields = kFields, .help = {0, 101}, .open = Open, .refuse = Complete, .used = ChangeStyle};

}  // namespace

std::intptr_t PZV_PSXstylesDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
