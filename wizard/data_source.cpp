// Where the rows of a wizard's object come from.
#include <algorithm>

#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/datasource/stored_query.h"
#include "dialogs/rows/governor_refusals.h"
#include "engine/iterator/lists.h"
#include "generate/data_source.h"
#include "host/host.h"
#include "painter/object/preferences.h"
#include "runtime/library/library.h"
#include "wizard/choice.h"
#include "wizard/functions.h"
#include "wizard/sql_select.h"

using wizard::TheChoice;

namespace {

constexpr char kBeforeLibrary = '\t';

// The text of a query: "name", or "name", a tab and its library.
std::optional<std::string> TextOfQuery(const std::string& query) {
    const std::size_t end = query.find(kBeforeLibrary);
    const std::string name = query.substr(0, end);
    if (end != std::string::npos) return pzvReadQuery(query.substr(end + 1), name);
    std::vector<std::string> libraries = kxvmLibListGet();
    const KX_APPRECORD& app = *kxsysGetApp();
    const std::vector<std::string>& more = app.developmentLibraries;
    if (!app.isQuOn) libraries.insert(libraries.end(), more.begin(), more.end());
    for (const std::string& library : libraries)
        if (auto text = pzvReadQuery(library, name)) return text;
    return std::nullopt;
}

}  // namespace

// ---- A SELECT

void kxpzv_sql_select(int style) {
    if (!wizard::Connect(nullptr)) return;
    TheChoice().select.reset();
    TheChoice().readSource();
    TheChoice().selectDocument = std::make_shared<CPZV_SqlSelect>(kxsysGetApp(), style)->Run();
    TheChoice().awaitsSelect = true;
}

KX_CALLVALUE kxpzv_get_select_stmt() {
    const std::optional<std::string>& select = TheChoice().select;
    return select ? KX_CALLVALUE(*select) : KX_CALLVALUE();
}

void kxpzv_init_opendatasource() {
    TheChoice().select.reset();
    TheChoice().procedures.reset();
    TheChoice().readSource();
}

KX_CALLVALUE kxpzv_quick_select(HWND owner) {
    TheChoice().readSource();
    if (!wizard::Connect(owner)) return {};
    KX_APPRECORD* app = kxsysGetApp();
    PZV_QUICKSELECT begun;
    begun.keepsRows = pzvGovernorKeepsRows(app);
    const PZV_MAYSELECT mayAsk = [app](HWND dialog, const std::string& sql) {
        return pzvGovernorAllows(app, dialog, *app->transaction, sql);
    };
    const auto select = pzvQuickSelectDialog(owner, *app->transaction, mayAsk, &begun);
    return select ? KX_CALLVALUE(*select) : KX_CALLVALUE();
}

// ---- A stored procedure

void kxpzv_storedproc_init() {
    TheChoice().readSource();
    CPZV_StoredProc& procedures = TheChoice().procedures.emplace();
    if (wizard::Connect(nullptr)) procedures.LoadProcedures(*kxsysGetApp()->transaction);
}

KX_CALLVALUE kxpzv_zv_proclist(bool includeSystem, int) {
    std::optional<CPZV_StoredProc>& procedures = TheChoice().procedures;
    const KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    if (!procedures) return {};
    return transaction ? procedures->GetProcedureList(*transaction, includeSystem) : std::string();
}

KX_CALLVALUE kxpzv_get_execsyn(int number, const std::string&) {
    const std::optional<CPZV_StoredProc>& procedures = TheChoice().procedures;
    KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    const auto called = procedures && transaction ? procedures->GetExecuteSyntax(*transaction, number)
                                                  : std::optional<PZV_PROCEDURE>();
    if (!called) return std::string();
    TheChoice().readSource(called->callArguments);
    return called->call;
}

KX_CALLVALUE kxpzv_zv_getspsource(int number) {
    const std::optional<CPZV_StoredProc>& procedures = TheChoice().procedures;
    KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    return procedures && transaction ? procedures->GetProcedureSource(*transaction, number) : std::string();
}

void kxpzv_zv_setmanual(int isManual) {
    kxsysProfileSetString(kxsysGetApp(), PZV_PREFERENCES, "stored_procedure_build", isManual ? "0" : "1");
}

KX_CALLVALUE kxpzv_zv_canidentifysystemprocs() {
    KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    return !transaction || kxvmDbHasProcedures(*transaction);
}

// ---- A stored query

KX_CALLVALUE kxpzv_zv_get_query(HWND owner) {
    const std::optional<PZV_STOREDQUERY> query = pzvStoredQueryDialog(owner);
    return query ? KX_CALLVALUE(query->name + kBeforeLibrary + query->library) : KX_CALLVALUE();
}

KX_CALLVALUE kxpzv_zv_validate_query(const std::string& query) {
    return TextOfQuery(query) ? 1 : 0;
}

KX_CALLVALUE kxpzv_zv_query2kxselect(const std::string& query) {
    if (!wizard::Connect(nullptr)) return {};
    TheChoice().readSource();
    const std::optional<std::string> text = TextOfQuery(query);
    if (!text) return {};
    TheChoice().readSource(pzvArgumentsOf(*kxsysGetApp()->transaction, *text));
    return *text;
}

// ---- Any of them

KX_CALLVALUE kxpzv_zv_getspcolnames(const std::string& source) {
    KX_TRANSACTION* transaction = kxsysGetApp()->transaction;
    if (source.empty() || !transaction) return KX_NULLTEXT();
    std::string names;
    const PZV_ARGLIST arguments = pzvArgumentsOf(*transaction, source, TheChoice().arguments);
    const std::string select = pzvSelectOfSource(*transaction, source, zve::argumentList(arguments));
    for (const std::string& name : zveColumnsOfSelect(*transaction, select)) names += name + ',';
    return names.empty() ? KX_CALLVALUE(KX_NULLTEXT()) : KX_CALLVALUE(names);
}
