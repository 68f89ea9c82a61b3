/*
 * Edits the stored procedure call of an existing object, together with its arguments. The source
 * text is split into a Call, the shared functions in calls answer the dialog, and the edited Call
 * is put together again as source text after OK.
 */
#include "dialogs/datasource/procedure_call.h"

#include "dialogs/datasource/calls.h"

namespace {

using calls::Call;

constexpr int kHelp = 123;
constexpr DialogControl kButtons[] = {
    dialog::ok(), dialog::cancel(), dialog::button(calls::kProcedures, "&Procedures..."),
    dialog::button(calls::kArguments, "&Arguments..."), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Modify Stored Procedure Data Source", calls::kControls, kButtons};

constexpr forms::Field<Call> kFields[] = {
    {forms::Lines{{calls::kText}}, &Call::text},
    {forms::Count{calls::kResult}, &Call::result},
};

}  // namespace

bool pzvProcedureCallDialog(HWND owner, KX_TRANSACTION& transaction, std::string& call,
                            PZV_ARGLIST& arguments) {
    // The lambdas add what the shared functions need from here: the transaction, and this dialog's
    // title as the caption for refusals.
    const forms::Form<Call> form{
        .fields = kFields,
        .help = {kHelp, 109},
        .open = [](const forms::Place& place, Call& entered) { calls::Open(place.dialog, entered); },
        .refuse = [&](HWND dialog,
                      Call& entered) { return calls::Refuse(dialog, kLayout.title, transaction, entered); },
        .used =
            [&](HWND dialog, Call& entered, int control, unsigned notification) {
                return calls::Use(dialog, transaction, entered, control, notification);
            }};
    // Editing happens on a copy, so the caller's call and arguments stay untouched until the
    // dialog was confirmed.
    Call entered = calls::CallOf(call, arguments);
    if (!forms::EditInDialog(kLayout, form, owner, entered)) return false;
    call = calls::SourceOf(entered);
    arguments = entered.arguments;
    return true;
}
