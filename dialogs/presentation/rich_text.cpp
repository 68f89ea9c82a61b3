/*
 * Edits the settings of a rich text in two places: a dialog with OK and Cancel, and a property
 * page that shows the same controls and a further group. The controls and fields of the dialog are
 * defined once and reused by the page, which adds its own. A separate table links the switches to
 * property names for callers outside.
 */
#include "dialogs/presentation/rich_text.h"

#include "dialogs/form/form.h"

namespace {

// Used by the dialog alone. The page has no Help button of its own and passes 0 in its place.
constexpr int kHelp = 2000;

using enum rich_text::Id;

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
// Shared by the dialog and the page, so a control added here appears in both and needs its row in
// kDefinitionFields.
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
// These three stand on the page only; their fields are in kShownFields.
constexpr DialogControl kShown[] = {
    dialog::check(kFields, "Input &Fields").at(0, 0),
    dialog::check(kFieldNames, "Field &Names").at(0, 1),
    dialog::check(kPictureFrame, "P&icture Frames").at(0, 2),
};
constexpr DialogControl kPageControls[] = {
    dialog::panel(kDefinitionControls).at(0, 0),
    dialog::group("Show", kShown).at(1, 0),
};
constexpr DialogTemplate kPage{"RichText Definition", kPageControls};
const zvDialogResource kKnown{PZV_RICHTEXTPAGE, kPage};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kDefinition{"RichText Definition", kDefinitionControls, kButtons};

// Each row ties a control to the member it shows and sets. The order is free, as controls are
// found by number.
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
constexpr forms::Field<PZV_RTDEFINITION> kShownFields[] = {
    {forms::Check{kPictureFrame}, &PZV_RTDEFINITION::pictureFrame},
    {forms::Check{kFieldNames}, &PZV_RTDEFINITION::fieldNamesVisible},
    {forms::Check{kFields}, &PZV_RTDEFINITION::fieldsVisible},
};
// Joins both field tables for the page when the program starts. It must stay above kForm, which is
// made from it: such objects are initialized in the order in which they stand in the file.
const std::vector<forms::Field<PZV_RTDEFINITION>> kPageFields = [] {
    std::vector<forms::Field<PZV_RTDEFINITION>> fields(std::begin(kDefinitionFields),
                                                       std::end(kDefinitionFields));
    fields.insert(fields.end(), std::begin(kShownFields), std::end(kShownFields));
    return fields;
}();
// The dialog and the page open the same help topic.
constexpr unsigned kTopic = 244;
const forms::Form<PZV_RTDEFINITION> kForm{.fields = kPageFields, .help = {0, kTopic}};

// Holds all thirteen switches, including the three that only the page offers. The two colors can't
// be listed, since a PZV_RTOPTION points to a bool member.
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
    {"richtext.pictureframe", &PZV_RTDEFINITION::pictureFrame},
    {"richtext.inputfieldnamesvisible", &PZV_RTDEFINITION::fieldNamesVisible},
    {"richtext.inputfieldsvisible", &PZV_RTDEFINITION::fieldsVisible},
};

}  // namespace

// The view is of a constant table that lasts as long as the program, so callers may keep it.
std::span<const PZV_RTOPTION> pzvRichTextOptions() {
    return kOptions;
}

// Edits ten switches and the two colors. The picture frame and input field switches have no
// control here and keep the values they came with.
bool pzvRichTextDefinitionDialog(HWND owner, PZV_RTDEFINITION& definition) {
    return forms::EditInDialog(kDefinition, {.fields = kDefinitionFields, .help = {kHelp, kTopic}}, owner,
                               definition);
}

std::intptr_t pzvRichTextPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
