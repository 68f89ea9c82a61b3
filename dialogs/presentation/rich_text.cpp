#include "dialogs/presentation/rich_text.h"

#include "dialogs/columns/expression.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/form.h"
#include "painter/object/modify.h"

namespace {

constexpr int kHelp = 2000;

// ---- The text as a whole

enum DefinitionId {
    kWordWrap = 2806,
    kReturns,
    kSpaces,
    kTabs,
    kHeaderFooter,
    kFieldColor = 2814,
    kBackColor,
    kPopMenu,
    kToolBar = 2819,
    kTabBar,
    kRulerBar,
    kDisplayOnly,
};

constexpr DialogControl kBars[] = {
    dialog::check(kToolBar, "T&ool ").at(0, 0),
    dialog::check(kTabBar, "T&ab").at(0, 1),
    dialog::check(kRulerBar, "R&uler").at(0, 2),
};
constexpr DialogControl kColors[] = {
    dialog::label("&General:").at(0, 0),
    forms::colorBox(kBackColor).at(0, 1).size(24),
    dialog::label("&Input Field:").at(1, 0),
    forms::colorBox(kFieldColor).at(1, 1).size(24),
};
constexpr DialogControl kDefinitionControls[] = {
    dialog::check(kHeaderFooter, "&Header/Footer").at(0, 0),
    dialog::check(kReturns, "Returns &Visible").at(0, 1),
    dialog::check(kWordWrap, "&Word Wrap").at(1, 0),
    dialog::check(kTabs, "&Tabs Visible").at(1, 1),
    dialog::check(kPopMenu, "&PopUp Menu").at(2, 0),
    dialog::check(kSpaces, "&Spaces Visible").at(2, 1),
    dialog::check(kDisplayOnly, "&Display Only").at(3, 0),
    dialog::group("RichText Bars", kBars).at(4, 0, 1, 2),
    dialog::group("Background Color", kColors).at(5, 0, 1, 2),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDefinition{"RichText Definition", kDefinitionControls, kButtons};

constexpr forms::Field<PZV_RTDEFINITION> kDefinitionFields[] = {
    {forms::Check{kHeaderFooter}, &PZV_RTDEFINITION::headerFooter},
    {forms::Check{kWordWrap}, &PZV_RTDEFINITION::wordWrap},
    {forms::Check{kPopMenu}, &PZV_RTDEFINITION::popMenu},
    {forms::Check{kDisplayOnly}, &PZV_RTDEFINITION::displayOnly},
    {forms::Check{kReturns}, &PZV_RTDEFINITION::returnsVisible},
    {forms::Check{kTabs}, &PZV_RTDEFINITION::tabsVisible},
    {forms::Check{kSpaces}, &PZV_RTDEFINITION::spacesVisible},
    {forms::Check{kToolBar}, &PZV_RTDEFINITION::toolBar},
    {forms::Check{kTabBar}, &PZV_RTDEFINITION::tabBar},
    {forms::Check{kRulerBar}, &PZV_RTDEFINITION::rulerBar},
    {forms::Color{kBackColor}, &PZV_RTDEFINITION::backColor},
    {forms::Color{kFieldColor}, &PZV_RTDEFINITION::fieldColor},
};

constexpr PZV_RTOPTION kOptions[] = {
    {"richtext.headerfooter", &PZV_RTDEFINITION::headerFooter},
    {"richtext.wordwrap", &PZV_RTDEFINITION::wordWrap},
    {"richtext.popmenu", &PZV_RTDEFINITION::popMenu},
    {"richtext.displayonly", &PZV_RTDEFINITION::displayOnly},
    {"richtext.returnsvisible", &PZV_RTDEFINITION::returnsVisible},
    {"richtext.tabsvisible", &PZV_RTDEFINITION::tabsVisible},
    {"richtext.spacesvisible", &PZV_RTDEFINITION::spacesVisible},
    {"richtext.toolbar", &PZV_RTDEFINITION::toolBar},
    {"richtext.tabbar", &PZV_RTDEFINITION::tabBar},
    {"richtext.rulerbar", &PZV_RTDEFINITION::rulerBar},
};

// ---- A field in it

enum FieldId {
    kExpression = 2022,
    kModify,
    kFormat,
    kAutosize,
    kWidth,
    kAlignment,
    kVisible,
    kRemovesLine,
    kHasLines,
    kExpressionLabel,
};

constexpr DialogControl kComputed[] = {
    dialog::edit(kExpression).at(0, 0).size(40),
    dialog::button(kModify, "&Modify...").at(0, 1),
};
constexpr DialogControl kWidths[] = {
    dialog::check(kAutosize, "Fi&xed").at(0, 0),
    dialog::edit(kWidth).at(0, 1).size(8),
};
constexpr DialogControl kFieldControls[] = {
    dialog::label("&Expression:", kExpressionLabel).at(0, 0),
    dialog::panel(kComputed).at(0, 1),
    dialog::label("&Format:").at(1, 0),
    dialog::edit(kFormat).at(1, 1).size(30),
    dialog::label("Width:").at(2, 0),
    dialog::panel(kWidths).at(2, 1),
    dialog::label("&Alignment:").at(3, 0),
    dialog::comboBox(kAlignment).at(3, 1),
    dialog::check(kVisible, "&Visible").at(4, 1),
    dialog::check(kHasLines, "Multiple &Lines").at(5, 1),
    dialog::check(kRemovesLine, "&Remove Line When Empty").at(6, 1),
};
constexpr DialogControl kFieldButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kField{"Input Field", kFieldControls, kFieldButtons};

constexpr forms::Option kAlignments[] = {{"Left", 0}, {"Center", 2}, {"Right", 1}};
constexpr forms::Field<PZV_INPUTFIELD> kFieldFields[] = {
    {forms::Text{kExpression}, &PZV_INPUTFIELD::expression},
    {forms::Text{kFormat}, &PZV_INPUTFIELD::format},
    {forms::Check{kAutosize}, &PZV_INPUTFIELD::hasWidth},
    {forms::Measure{kWidth, 0}, &PZV_INPUTFIELD::width},
    {forms::Choice{kAlignment, kAlignments}, &PZV_INPUTFIELD::alignment},
    {forms::Check{kVisible}, &PZV_INPUTFIELD::isVisible},
    {forms::Check{kHasLines}, &PZV_INPUTFIELD::hasLines},
    {forms::Check{kRemovesLine}, &PZV_INPUTFIELD::removesLine},
};

}  // namespace

std::span<const PZV_RTOPTION> pzvRichTextOptions() {
    return kOptions;
}

bool pzvRichTextDefinitionDialog(HWND owner, PZV_RTDEFINITION& definition) {
    constexpr unsigned kTopic = 244;
    return forms::EditInDialog(kDefinition, {.fields = kDefinitionFields, .help = {kHelp, kTopic}}, owner,
                               definition);
}

bool pzvInputFieldDialog(const PZV_PAINTER& painter, HWND owner, PZV_INPUTFIELD& field) {
    const auto open = [](const forms::Place& place, PZV_INPUTFIELD& opened) {
        SetWindowText(place.dialog, "Input Field " + opened.name);
        for (const int control : {kExpressionLabel, kExpression, kModify})
            ShowWindow(GetDlgItem(place.dialog, control), opened.isComputed ? SW_SHOW : SW_HIDE);
    };
    const auto refuse = [&](HWND dialog, PZV_INPUTFIELD& entered) {
        if (!entered.isComputed) return 0;
        PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
        const PZV_CHECKED checked = pzvCheckExpression(painter, request, entered.expression, dialog);
        return checked == PZV_CHECKED::VALID ? 0 : static_cast<int>(kExpression);
    };
    const auto use = [&](HWND dialog, PZV_INPUTFIELD& entered, int control, unsigned notification) {
        if (control != kModify || notification != BN_CLICKED) return false;
        const auto expression = pzvExpressionDialog(painter, dialog, {.text = entered.expression});
        if (expression) entered.expression = *expression;
        return expression.has_value();
    };
    return forms::EditInDialog(kField, {.fields = kFieldFields, .open = open, .refuse = refuse, .used = use},
                               owner, field, painter.object->units);
}
