#include "only_reads.h"

#include "database/words.h"
#include "lasting.h"

#include <QSqlError>

#include <algorithm>

namespace {

using Words = std::vector<std::string_view>;

bool IsOneStatement(const Words& words) {
    const auto isEnd = [](std::string_view word) { return word == ";"; };
    return std::all_of(std::ranges::find_if(words, isEnd), words.end(), isEnd);
}

constexpr const char* kOnlyReads = "Only a SELECT that changes nothing can be read here.";

constexpr const char* kHidden =
    "A function that runs a SELECT takes it here only as one text in quotes, with nothing put together: "
    "otherwise nobody can tell what it does.";

constexpr const char* kUnknownForm =
    "This data source is written as KXSELECT, a form that isn't known here. Write it as a SELECT.";

}  // namespace

bool kxdbPrepareOnly(KX_TRANSACTION& transaction, KX_DBREAD& read, const std::string& sql, KX_DBMAY may) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    const bool onlyReads = may == KX_DBMAY::READ;
    const Words words = kxdbWords(sql, connection.dialect);
    // Before the database sees it: some things happen while a statement is prepared. Servers read no further
    // than to a zero byte.
    if (!IsOneStatement(words) || sql.find('\0') != std::string::npos)
        return kxdbFail(transaction, "Only one statement can run here.");
    if (onlyReads && !words.empty() && kxdbIsSameWord(words.front(), "kxselect"))
        return kxdbFail(transaction, kUnknownForm);
    const std::string_view call = onlyReads ? kxdbCallBehindDot(words, connection.dialect) : "";
    if (!call.empty())
        return kxdbFail(transaction, {-1, "Behind a dot, " + std::string(call) +
                                              " may call a function that changes something. If it is a "
                                              "column, write it without its table."});
    const KX_DBHARM harm = onlyReads ? kxdbHarmIn(words, connection.dialect) : KX_DBHARM::NONE;
    if (onlyReads && (!kxdbBeginsRead(words) || harm == KX_DBHARM::LASTING))
        return kxdbFail(transaction, kOnlyReads);
    if (harm == KX_DBHARM::HIDDEN) return kxdbFail(transaction, kHidden);
    KX_DBERROR error;
    if (!read.prepare(sql, error)) return kxdbFail(transaction, std::move(error));
    const bool canTell = connection.embedded();
    return !onlyReads || !canTell || sqlite3_stmt_readonly(kxdbEmbeddedStatement(read.query())) ||
           kxdbFail(transaction, kOnlyReads);
}

namespace {

// SQLite asks it for each function and pragma while a statement is prepared. These change the database from
// within a SELECT; no other one does.
int MayUse(void*, int action, const char* pragma, const char* function, const char*, const char*) {
    const char* const name = action == SQLITE_PRAGMA     ? pragma
                             : action == SQLITE_FUNCTION ? function
                                                         : nullptr;
    return name && kxdbIsSameWord(name, "optimize") ? SQLITE_DENY : SQLITE_OK;
}

void Refuse(sqlite3_context* context, int, sqlite3_value**) {
    sqlite3_result_error(context, "This function can't be used here.", -1);
}

}  // namespace

void kxdbRefuseHarm(const KX_DBCONNECTION& connection) {
    sqlite3* const database = kxdbEmbeddedDatabase(connection);
    sqlite3_limit(database, SQLITE_LIMIT_LENGTH, int(kDbLongestValue));
    sqlite3_set_authorizer(database, MayUse, nullptr);
    // It hands out addresses of the program and calls those that it gets. SQLite's own switch leaves it open
    // to bound values, and what stands in the file's own schema is used without being asked for.
    for (const int arguments : {1, 2})
        sqlite3_create_function(database, "fts3_tokenizer", arguments, SQLITE_UTF8, nullptr, Refuse, nullptr,
                                nullptr);
}

KX_DBREADONLY::KX_DBREADONLY(const KX_DBCONNECTION& connection, std::string_view sql)
    : connection_(connection) {
    if (connection.inTransaction && connection.isKind("QPSQL")) {
        begin({"SAVEPOINT kx_read", "SET TRANSACTION READ ONLY"});
        end_ = {"ROLLBACK TO SAVEPOINT kx_read", "RELEASE SAVEPOINT kx_read"};
    } else if (connection.inTransaction && connection.isKind("QMYSQL")) {
        begin({"SAVEPOINT kx_read"});
        end_ = {"ROLLBACK TO SAVEPOINT kx_read", "RELEASE SAVEPOINT kx_read"};
    } else if (!connection.inTransaction && (connection.isKind("QPSQL") || connection.isKind("QMYSQL"))) {
        begin({"START TRANSACTION READ ONLY"});
        end_ = {"ROLLBACK"};
    }
    if (const char* const unlocking = kxdbUnlocking(kxdbWords(sql, connection.dialect), connection.dialect))
        end_.push_back(unlocking);
}

std::unique_ptr<KX_DBREADONLY> kxdbKeepOpenTransaction(const KX_DBCONNECTION& connection) {
    const bool wouldEnd = connection.inTransaction && connection.isKind("QPSQL");
    return wouldEnd ? std::make_unique<KX_DBREADONLY>(connection, "") : nullptr;
}

KX_DBREADONLY::~KX_DBREADONLY() {
    for (const char* statement : end_) QSqlQuery(connection_.database).exec(QLatin1String(statement));
}

void KX_DBREADONLY::begin(std::initializer_list<const char*> statements) {
    for (const char* statement : statements) {
        QSqlQuery query(connection_.database);
        if (!error_.code && !query.exec(QLatin1String(statement))) error_ = kxdbErrorOf(query.lastError());
    }
}
