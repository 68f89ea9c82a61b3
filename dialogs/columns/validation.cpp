#include "dialogs/columns/validation.h"

#include "ascii/ascii.h"
#include "dialogs/columns/expression_parts.h"
#include "dialogs/form/expressions.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using namespace expression;
using enum validation::Id;

constexpr DialogControl kButtons[] = {
    dialog::panel(kCalculations).at(0, 0),
    dialog::button(kVerify, "&Verify").at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("Validation &Expression:").at(0, 0),
    dialog::textBox(kText, 4).at(1, 0),
    dialog::panel(kButtons).at(2, 0),
    dialog::panel(kLists).at(3, 0),
    dialog::label("Error &Message Expression:").at(4, 0),
    dialog::textBox(kMessage, 3).at(5, 0),
};
constexpr DialogTemplate kPage{"Column Validation Definition", kControls};
const zvDialogResource kKnown{PZV_VALIDATIONPAGEID, kPage};

constexpr forms::Field<PZV_VALIDATIONPAGE> kFields[] = {
    {forms::Lines{{kText}}, &PZV_VALIDATIONPAGE::rule},
    {forms::Lines{{kMessage}}, &PZV_VALIDATIONPAGE::message},
};

Parts PartsFor(const PZV_VALIDATIONPAGE& page) {
    return {pzvListNames(page.draft->painter, {.columns = true}), 0};
}

void Open(const forms::Place& place, PZV_VALIDATIONPAGE& page) {
    page.rule = page.draft->validation->rule;
    page.message = page.draft->validation->message;
    PartsFor(page).open(place.dialog);
}

int Refuse(HWND dialog, PZV_VALIDATIONPAGE& page) {
    const PZV_PAINTER& painter = page.draft->painter;
    if (!pzvAcceptsValidation(painter, page.rule, dialog, PZV_CHECK::CONDITION)) return kText;
    return pzvAcceptsValidation(painter, page.message, dialog, PZV_CHECK::EXPRESSION) ? 0 : kMessage;
}

bool Use(HWND dialog, PZV_VALIDATIONPAGE& page, int control, unsigned notification) {
    if (control != kVerify)
        PartsFor(page).use(dialog, control, notification);
    else if (!Refuse(dialog, page))
        pzvMessageFromId(page.draft->painter, dialog, MB_ICONEXCLAMATION, texts::kRuleIsValid);
    return false;
}

void Keep(PZV_VALIDATIONPAGE& page) {
    const auto written = [](const std::string& text) {
        return ascii::trimmed(text).empty() ? std::string() : text;
    };
    page.draft->validation = {written(page.rule), written(page.message)};
}

const forms::Form<PZV_VALIDATIONPAGE> kForm{
    .fields = kFields, .help = {0, 134}, .open = Open, .refuse = Refuse, .keep = Keep, .used = Use};

}  // namespace

std::intptr_t PZV_PSXvalDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerPage(kForm, page, message, wParam, lParam);
}
