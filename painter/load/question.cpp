#include "painter/load/question.h"

#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/question.h"
#include "dialogs/rows/governor_refusals.h"
#include "resources/resources.h"
#include "resources/texts.h"

bool pzvMayAskQuestions(KX_APPRECORD* app, HWND owner) {
    const unsigned refusal = EwizRefusal(app, owner);
    if (refusal)
        kxsysMessageBoxById(app, owner, LoadString(zvResources(), texts::kQuestions), MB_ICONEXCLAMATION,
                            zvResources(), refusal);
    return !refusal;
}

bool pzvAskQuestion(KX_APPRECORD* app, HWND owner, PZV_SQLSELECT& select) {
    std::string question = select.question;
    const auto sql = EwizGetSQL(app, owner, question);
    if (!sql) return false;
    select.question = question;
    if (*sql == select.sql) return true;
    if (!app->transaction || !pzvGovernorAllows(app, owner, *app->transaction, *sql)) return false;
    select.sql = *sql;
    return pzvAskArguments(owner, *app->transaction, select.sql, select.arguments);
}
