/*
 * Lets a person edit a SELECT as plain text, with operators, functions and retrieval arguments
 * inserted by button or list. Open fills the lists and the text, Use answers the controls while
 * the dialog is up, and Refuse hands the result to the host when the person confirms. All of them
 * work on the one PZV_SELECTCHANGE that the host passes in, whose verify and apply callbacks do
 * the talking to the database and to the object.
 */
#include "dialogs/datasource/modify_select.h"

#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/select_inserts.h"
#include "dialogs/form/form.h"
#include "dialogs/form/insert_template.h"

namespace {

using enum modify_select::Id;

constexpr DialogControl kOperators[] = {
    dialog::button(kPlus, "+").at(0, 0),  dialog::button(kMinus, "-").at(0, 1),
    dialog::button(kTimes, "*").at(0, 2), dialog::button(kDividedBy, "/").at(0, 3),
    dialog::button(kOpen, "(").at(0, 4),  dialog::button(kClose, ")").at(0, 5),
};
constexpr DialogControl kLists[] = {
    dialog::label("Functions:").at(0, 0),
    dialog::listBox(kFunctions, 8).at(1, 0).size(30, 8),
    dialog::label("Retrieve Arguments:", kArgumentLabel).at(0, 1),
    dialog::listBox(kArgumentList, 8).at(1, 1).size(30, 8),
};
constexpr DialogControl kControls[] = {
    dialog::textBox(kText, 10, ES_WANTRETURN).at(0, 0).size(76, 10),
    dialog::panel(kOperators).at(1, 0),
    dialog::panel(kLists).at(2, 0),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kVerify, "Verify"),
                                      dialog::button(kArguments, "Arguments..."),
                                      dialog::button(kHelp, "Help")};
constexpr DialogTemplate kLayout{"Modify SQL Select", kControls, kButtons};
// Ties the layout to the number by which hosts ask the resources for this dialog; nothing else
// here refers to it.
const zvDialogResource kKnown{PZV_MODIFYSELECTID, kLayout};

constexpr forms::Field<PZV_SELECTCHANGE> kFields[] = {{forms::Lines{{kText}}, &PZV_SELECTCHANGE::sql}};

// Runs at opening and again after the arguments were edited. With no arguments both the list and
// its label are hidden, so an empty box never shows.
void ListArguments(HWND dialog, const PZV_ARGLIST& arguments) {
    pzvOfferSelectInserts(dialog, kArgumentList, pzvArgumentInserts(arguments));
    for (const int control : {int{kArgumentList}, int{kArgumentLabel}})
        ShowWindow(GetDlgItem(dialog, control), arguments.entries.empty() ? SW_HIDE : SW_SHOW);
}

void Open(const forms::Place& place, PZV_SELECTCHANGE& change) {
    pzvOfferSelectInserts(place.dialog, kFunctions, pzvFunctionInserts());
    ListArguments(place.dialog, change.arguments);
    pzvBeginInserting(place.dialog, kText, change.sql);
}

void Insert(HWND dialog, int list, const std::vector<std::string>& inserts) {
    if (const std::string picked = pzvPickedInsert(dialog, list, inserts); !picked.empty())
        pzvInsertTemplateText(dialog, kText, picked);
}

// The result stays false even after the arguments changed, because ListArguments has by then
// brought the controls up to date itself.
bool Use(HWND dialog, PZV_SELECTCHANGE& change, int control, unsigned notification) {
    // The range test needs the operator ids to stay consecutive in modify_select::Id, from kPlus
    // (113) to kClose (118). An id put between them would be taken for an operator.
    if (control >= kPlus && control <= kClose)
        pzvInsertOperator(dialog, kText, control);
    else if (control == kFunctions && notification == LBN_SELCHANGE)
        Insert(dialog, control, pzvFunctionInserts());
    else if (control == kArgumentList && notification == LBN_SELCHANGE)
        Insert(dialog, control, pzvArgumentInserts(change.arguments));
    else if (control == kVerify)
        change.verify(dialog, change);
    else if (control == kArguments && pzvArgListDialog(dialog, change.arguments))
        ListArguments(dialog, change.arguments);
    return false;
}

// Zero lets the dialog close. Otherwise the text box is named as the control at fault; apply has
// already told the person why.
int Refuse(HWND dialog, const PZV_SELECTCHANGE& change) {
    return change.apply(dialog, change) ? 0 : int{kText};
}

const forms::Form<PZV_SELECTCHANGE> kForm{
    .fields = kFields, .help = {kHelp, PZV_MODIFYSELECTID}, .open = Open, .refuse = Refuse, .used = Use};

}  // namespace

std::intptr_t PZV_ModifySelectDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    return forms::AnswerDialog(kForm, dialog, message, wParam, lParam);
}
