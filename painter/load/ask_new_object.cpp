#include "painter/load/ask_new_object.h"

#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/described_columns.h"
#include "dialogs/datasource/new_object.h"
#include "dialogs/datasource/procedures.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/report_choice.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/datasource/stored_query.h"
#include "dialogs/rows/governor_refusals.h"
#include "engine/iterator/lists.h"
#include "generate/data_source.h"
#include "host/host.h"
#include "painter/load/question.h"
#include "painter/object/messages.h"
#include "resources/resources.h"
#include "resources/texts.h"

namespace {

bool Connect(KX_APPRECORD* app, PZV_WIZARDREQUEST& request) {
    return request.connected.need(app, LoadString(zvResources(), texts::kTitle), app->frameWindow);
}

// Where it doesn't come with its arguments, the person says what they are.
bool AskText(KX_APPRECORD* app, PZV_DATASOURCE source, const PZV_MAYSELECT& mayAsk, PZV_SQLSELECT& select,
             PZV_QUICKSELECT& quick) {
    KX_TRANSACTION& transaction = *app->transaction;
    std::optional<std::string> text;
    if (source != PZV_DATASOURCE::QUERY)
        text = pzvQuickSelectDialog(app->frameWindow, transaction, mayAsk, &quick);
    else if (const auto query = pzvStoredQueryDialog(app->frameWindow, mayAsk))
        text = query->sql;
    if (!text) return false;
    select = {*text, {}};
    return pzvAskArguments(app->frameWindow, transaction, select.sql, select.arguments);
}

bool IsChosen(KX_APPRECORD* app, PZV_DATASOURCE source, PZV_SQLSELECT& select, PZV_QUICKSELECT& quick) {
    if (source == PZV_DATASOURCE::QUESTION)
        return pzvMayAskQuestions(app, app->frameWindow) && pzvAskQuestion(app, app->frameWindow, select);
    const PZV_MAYSELECT mayAsk = [&](HWND dialog, const std::string& sql) {
        return pzvGovernorAllows(app, dialog, *app->transaction, sql);
    };
    if (source != PZV_DATASOURCE::SQL_SELECT) return AskText(app, source, mayAsk, select, quick);
    select.question.clear();
    select.keepsRows = pzvGovernorKeepsRows(app);
    return pzvSqlSelectDialog(app->frameWindow, *app->transaction, select, mayAsk) != PZV_SELECTED::CANCELLED;
}

bool AskSelect(KX_APPRECORD* app, PZV_DATASOURCE source, PZV_WIZARDREQUEST& request, PZV_QUICKSELECT& quick) {
    if (!Connect(app, request)) return false;
    PZV_SQLSELECT select{request.dataSource, request.arguments, request.question};
    if (!IsChosen(app, source, select, quick)) return false;
    request.dataSource = select.sql;
    request.arguments = select.arguments;
    request.question = select.question;
    request.columns.clear();
    return true;
}

bool AskProcedure(KX_APPRECORD* app, PZV_WIZARDREQUEST& request, bool namesColumns) {
    if (!Connect(app, request)) return false;
    bool describes = false;
    const auto chosen = pzvSelectStoredProcedure(app->frameWindow, *app->transaction, &describes);
    if (!chosen) return false;
    request.dataSource = chosen->call;
    request.arguments = chosen->callArguments;
    if (describes ||
        !pzvTellsColumns(*app->transaction, request.dataSource, zve::argumentList(request.arguments)))
        return pzvDescribeColumnsDialog(app->frameWindow, request.columns, namesColumns);
    request.columns.clear();
    return true;
}

bool AskContent(KX_APPRECORD* app, const PZV_NEWCHOICE& choice, PZV_WIZARDREQUEST& request,
                PZV_QUICKSELECT& quick, bool namesColumns) {
    request.kind = static_cast<PZV_NEWSTYLE>(choice.style);
    request.reports.clear();
    const auto source = static_cast<PZV_DATASOURCE>(choice.source);
    const bool isNested = request.kind == PZV_NEWSTYLE::NESTED;
    const bool isSelect = source != PZV_DATASOURCE::PROCEDURE && source != PZV_DATASOURCE::EXTERNAL;
    if (!isNested && isSelect) return AskSelect(app, source, request, quick);
    request.question.clear();
    if (!isNested && source == PZV_DATASOURCE::PROCEDURE) return AskProcedure(app, request, namesColumns);
    request.dataSource.clear();
    request.arguments = {};
    if (!isNested) return pzvDescribeColumnsDialog(app->frameWindow, request.columns, namesColumns);
    request.columns.clear();
    request.reports = pzvNestedObjectsDialog(app->frameWindow);
    return !request.reports.empty();
}

}  // namespace

// Who cancels a later dialog comes back to the first one, and finds again what was said in the others.
std::shared_ptr<const PZV_WIZARDREQUEST> pzvAskNewObject(KX_APPRECORD* app, bool namesColumns) {
    PZV_WIZARDREQUEST request;
    PZV_NEWCHOICE choice;
    PZV_QUICKSELECT quick;
    quick.keepsRows = pzvGovernorKeepsRows(app);
    while (pzvNewObjectDialog(app->frameWindow, choice))
        if (AskContent(app, choice, request, quick, namesColumns) &&
            pzvGenerateNewObject(app, app->frameWindow, request))
            return std::make_shared<const PZV_WIZARDREQUEST>(std::move(request));
    return nullptr;
}
