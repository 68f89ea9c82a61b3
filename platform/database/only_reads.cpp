#include "only_reads.h"

#include "sql_text.h"

#include <QSqlError>

#include <algorithm>
#include <cctype>

namespace {

bool Has(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

bool IsBlank(char c) {
    return std::isspace(static_cast<unsigned char>(c));
}

// Comments nest on one server, and a line there also ends at a carriage return. An unfinished one hides all.
std::string_view WithoutComment(std::string_view sql, bool nests) {
    if (sql.starts_with("--"))
        return sql.substr(std::min(sql.find_first_of(nests ? "\r\n" : "\n"), sql.size()));
    std::size_t at = 2;
    for (int depth = 1; depth > 0 && at < sql.size();) {
        const std::string_view rest = sql.substr(at);
        const int change = rest.starts_with("*/") ? -1 : nests && rest.starts_with("/*") ? 1 : 0;
        depth += change;
        at += change ? 2 : 1;
    }
    return sql.substr(std::min(at, sql.size()));
}

bool IsComment(std::string_view sql) {
    return sql.starts_with("--") || sql.starts_with("/*");
}

std::string_view WithoutBeginning(std::string_view sql, bool nests) {
    while (!sql.empty() && (IsBlank(sql[0]) || IsComment(sql)))
        sql = IsComment(sql) ? WithoutComment(sql, nests) : sql.substr(1);
    return sql;
}

// The one server that takes several at once. Where it could read quotes in two ways, a semicolon is too much.
bool IsOneStatement(std::string_view sql) {
    while (!sql.empty() && (IsBlank(sql.back()) || sql.back() == ';')) sql.remove_suffix(1);
    if (!Has(sql, ";")) return true;
    if (Has(sql, "$") || Has(sql, "\\'")) return false;
    while (!sql.empty() && sql[0] != ';') {
        if (IsComment(sql))
            sql = WithoutComment(sql, true);
        else if (sql[0] == '\'' || sql[0] == '"')
            sql.remove_prefix(std::min(sql.find(sql[0], 1), sql.size() - 1) + 1);
        else
            sql.remove_prefix(1);
    }
    while (sql.starts_with(';')) sql = WithoutBeginning(sql.substr(1), true);
    return sql.empty();
}

// That server can write files from a SELECT, and runs some of its comments.
bool WritesFile(std::string_view sql) {
    std::string lower(sql);
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return std::tolower(c); });
    constexpr std::string_view kSigns[] = {"outfile", "dumpfile", "/*!", "/*m!"};
    return std::ranges::any_of(kSigns, [&](std::string_view sign) { return Has(lower, sign); });
}

constexpr const char* kOnlyReads = "Only a SELECT that changes nothing can be read here.";

bool BeginsAsRead(std::string_view sql, bool nests) {
    constexpr std::string_view kReads[] = {"select", "with", "values", "table", "("};
    const auto words = kxdbWords(WithoutBeginning(sql, nests));
    return !words.empty() && std::ranges::any_of(kReads, [&](std::string_view read) {
        return kxdbIsSameWord(read, words.front());
    });
}

}  // namespace

bool kxdbPrepareOnly(KX_TRANSACTION& transaction, KX_DBREAD& read, const std::string& sql, KX_DBMAY may) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    const bool isPostgres = connection.isKind("QPSQL");
    const bool onlyReads = may == KX_DBMAY::READ;
    // Before the database sees it: some things happen while a statement is prepared.
    if (isPostgres && !IsOneStatement(sql)) return kxdbFail(transaction, "Only one statement can run here.");
    if (onlyReads && (!BeginsAsRead(sql, isPostgres) || (connection.isKind("QMYSQL") && WritesFile(sql))))
        return kxdbFail(transaction, kOnlyReads);
    if (!read.prepare(sql)) return kxdbFail(transaction, read.query().lastError());
    const bool canTell = connection.embedded();
    return !onlyReads || !canTell || sqlite3_stmt_readonly(kxdbEmbeddedStatement(read.query())) ||
           kxdbFail(transaction, kOnlyReads);
}

KX_DBREADONLY::KX_DBREADONLY(const KX_DBCONNECTION& connection) : connection_(connection) {
    if (connection.inTransaction && connection.isKind("QPSQL")) {
        begin({"SAVEPOINT kx_read", "SET TRANSACTION READ ONLY"});
        end_ = "ROLLBACK TO SAVEPOINT kx_read; RELEASE SAVEPOINT kx_read";
    } else if (!connection.inTransaction && (connection.isKind("QPSQL") || connection.isKind("QMYSQL"))) {
        begin({"START TRANSACTION READ ONLY"});
        end_ = "ROLLBACK";
    }
}

KX_DBREADONLY::~KX_DBREADONLY() {
    if (end_) QSqlQuery(connection_.database).exec(QLatin1String(end_));
}

void KX_DBREADONLY::begin(std::initializer_list<const char*> statements) {
    for (const char* statement : statements) {
        QSqlQuery query(connection_.database);
        if (!error_.code && !query.exec(QLatin1String(statement))) error_ = kxdbErrorOf(query.lastError());
    }
}
