/*
 * Shows the property sheet of a field in a rich text: a general page defined here, the format page
 * and, for a field with a validation, the validation page. The pages share one draft of the
 * column, through which the type that Refuse gets from an expression reaches the others. On the
 * general page, Open adapts the controls to the kind of field, Use runs the expression dialog, and
 * Refuse checks the name and then the expression. The caller's field is changed only after the
 * sheet has succeeded.
 */
#include "dialogs/presentation/input_field.h"

#include "dialogs/columns/display_format.h"
#include "dialogs/columns/expression.h"
#include "dialogs/columns/validation.h"
#include "dialogs/form/expressions.h"
#include "dialogs/form/page.h"
#include "engine/property/letter_case.h"
#include "painter/object/expressions.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

using enum input_field::Id;

constexpr DialogControl kComputed[] = {
    dialog::edit(kExpression).at(0, 0).size(40),
    dialog::button(kModify, "&Modify...").at(0, 1),
};
constexpr DialogControl kWidths[] = {
    dialog::check(kFixed, "Fi&xed").at(0, 0),
    dialog::edit(kWidth).at(0, 1).size(8),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Name:").at(0, 0),
    dialog::edit(kName).at(0, 1).size(30),
    dialog::label("&Expression:", kExpressionLabel).at(1, 0),
    dialog::panel(kComputed).at(1, 1),
    dialog::label("Width:").at(2, 0),
    dialog::panel(kWidths).at(2, 1),
    dialog::label("&Alignment:").at(3, 0),
    dialog::comboBox(kAlignment).at(3, 1),
    dialog::check(kVisible, "&Visible").at(4, 1),
    dialog::check(kHasLines, "Multiple &Lines").at(5, 1),
    dialog::check(kRemovesLine, "&Remove Line When Empty").at(6, 1),
};
constexpr DialogTemplate kLayout{"Input Field", kControls};
constexpr unsigned kPageId = 8371;
const zvDialogResource kKnown{kPageId, kLayout};

// What the person edits, with two things that Refuse and Use need besides. The draft belongs to
// pzvInputFieldSheet and is only pointed to, so it must be set before the page opens.
struct Page : PZV_INPUTFIELD {
    PZV_COLUMNDRAFT* draft = nullptr;  // of the page beside it
    std::string before{};              // the name
};

// Listed as they look from left to right; the stored numbers run otherwise, with Right as 1 and
// Center as 2.
constexpr forms::Option kAlignments[] = {{"Left", 0}, {"Center", 2}, {"Right", 1}};
constexpr forms::Field<Page> kFields[] = {
    {forms::Text{kName}, &Page::name},
    {forms::Text{kExpression}, &Page::expression},
    {forms::Check{kFixed}, &Page::hasWidth},
    {forms::Measure{kWidth, 0}, &Page::width},
    {forms::Choice{kAlignment, kAlignments}, &Page::alignment},
    {forms::Check{kVisible}, &Page::isVisible},
    {forms::Check{kHasLines}, &Page::hasLines},
    {forms::Check{kRemovesLine}, &Page::removesLine},
};

void Open(const forms::Place& place, Page& page) {
    EnableWindow(GetDlgItem(place.dialog, kName), page.hasOwnName);
    // The layout is the same for every field, so the controls for an expression are hidden where
    // there is none. Refuse likewise leaves the expression unchecked then.
    for (const int control : {kExpressionLabel, kExpression, kModify})
        ShowWindow(GetDlgItem(place.dialog, control), page.isComputed ? SW_SHOW : SW_HIDE);
}

// Asked only about a changed name, so a field can keep a name that would not pass here.
bool CanBeCalled(const Page& page) {
    const PZV_PAINTER& painter = page.draft->painter;
    return pzvValidateName(painter, page.name, true) && !pzvIsCommonField(page.name);
}

int Refuse(HWND dialog, Page& page) {
    const PZV_PAINTER& painter = page.draft->painter;
    // What keeps its name keeps its capitals.
    const bool isRenamed = !zve::sameName(page.name, page.before);
    // Lower case comes before the check, so a new name Sum is checked, reported and kept as sum.
    page.name = isRenamed ? zve::lowerCase(page.name) : page.before;
    if (isRenamed && !CanBeCalled(page)) {
        pzvMessageFromId(painter, dialog, MB_ICONHAND, texts::kNameNotValid, {page.name});
        return kName;
    }
    // From here on only a computed field has anything to check.
    if (!page.isComputed) return 0;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    const PZV_CHECKED checked = pzvCheckExpression(painter, request, page.expression, dialog);
    // A blank expression gets its message here; for other failures this function just names the
    // control.
    if (checked == PZV_CHECKED::BLANK)
        pzvMessageFromId(painter, dialog, MB_ICONEXCLAMATION, texts::kNoExpression);
    if (checked != PZV_CHECKED::VALID) return kExpression;
    // Taken over only from a valid expression, so a failed check leaves the draft with its former
    // type.
    page.draft->type = request.resultType;
    return 0;
}

bool Use(HWND dialog, Page& page, int control, unsigned notification) {
    if (control != kModify || notification != BN_CLICKED) return false;
    const auto expression =
        pzvExpressionDialog(page.draft->painter, dialog, {.text = page.expression, .field = page.before});
    // A cancelled dialog returns nothing; the text then stays, and the false result says that the
    // record is unchanged. The dialog was given the field's old name, not the one now in the name
    // box, which may not have passed Refuse.
    if (expression) page.expression = *expression;
    return expression.has_value();
}

const forms::Form<Page> kForm{
    .fields = kFields, .help = {0, 244}, .open = Open, .refuse = Refuse, .used = Use};

std::intptr_t Procedure(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}

}  // namespace

bool pzvInputFieldSheet(const PZV_PAINTER& painter, HWND owner, PZV_INPUTFIELD& field) {
    // Declared before the sheets because their records point to it.
    PZV_COLUMNDRAFT draft{
        .painter = painter, .type = field.type, .format = field.format, .validation = field.validation};
    // The name goes in twice, once within the field to be edited and once as before, for the
    // comparison in Refuse. The units are needed for the width, which is measured in those of the
    // object.
    PZV_SHEET<Page> general{.record = {field, &draft, field.name}, .units = painter.object->units};
    PZV_SHEET<PZV_FORMATPAGE> format{.record = {.draft = &draft}};
    PZV_SHEET<PZV_VALIDATIONPAGE> validation{.record = {.draft = &draft}};
    const auto title = [](unsigned text) { return LoadString(zvResources(), text); };
    std::vector<PROPSHEETPAGE> pages = {
        forms::PageOf(kPageId, "Input Field", Procedure, general),
        forms::PageOf(PZV_FORMATPAGEID, title(texts::kFormatPage), PZV_PSXfmtdDlgProc, format),
    };
    // The validation record exists in any case, but it gets a page only if the field came with a
    // validation.
    if (field.validation)
        pages.push_back(forms::PageOf(PZV_VALIDATIONPAGEID, title(texts::kValidationPage), PZV_PSXvalDlgProc,
                                      validation));
    if (!forms::ShowSheet(owner, "Input Field " + field.name, pages)) return false;
    // This cuts off the draft pointer and the old name. It also brings back the format and
    // validation from when the sheet opened, so the draft's must be assigned after it.
    field = general.record;
    field.format = draft.format;
    field.validation = draft.validation;
    return true;
}
