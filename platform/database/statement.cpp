#include "connection.h"
#include "database/writing.h"
#include "server.h"
#include "sql_text.h"
#include "types.h"

#include <QSqlError>

#include <algorithm>
#include <chrono>

namespace {

// Decimals become texts, so that nothing is rounded on their way.
struct StoreCell {
    KX_DBROW& row;
    const std::vector<KX_DBTYPE>& types;
    std::size_t next = 0;

    void operator()(std::monostate null) { row[next++] = null; }
    void operator()(std::int64_t number) {
        if (types[next] == KXDB_DECIMAL)
            row[next++] = std::to_string(number);
        else
            row[next++] = number;
    }
    void operator()(double number) {
        if (types[next] == KXDB_DECIMAL)
            row[next++] = kxdbDecimalText(number);
        else
            row[next++] = number;
    }
    void operator()(std::string_view text) {
        std::string* const old = std::get_if<std::string>(&row[next]);
        if (old)
            old->assign(text);
        else
            row[next] = std::string(text);
        ++next;
    }
    void operator()(KX_DBBLOB blob) { row[next++] = KX_DBBYTES{std::string(blob.bytes)}; }
};

bool StartPrepared(KX_TRANSACTION& transaction) {
    return kxdbStart(transaction) &&
           (transaction.connection->prepared || kxdbFail(transaction, "No statement is ready to run."));
}

}  // namespace

bool kxdbRunWithNulls(QSqlQuery& query, std::size_t placeholders) {
    for (std::size_t i = 0; i < placeholders; ++i) query.bindValue(int(i), kxdbToVariant({}));
    return query.exec();
}

// Only SQLite reads row by row while other statements run; elsewhere the driver takes all rows at once.
QSqlQuery kxdbNewQuery(const KX_DBCONNECTION& connection) {
    QSqlQuery query(connection.database);
    query.setForwardOnly(connection.embedded());
    query.setNumericalPrecisionPolicy(QSql::HighPrecision);
    return query;
}

static constexpr const char* kWrongNumber = "The statement needs another number of values.";

bool kxdbBind(KX_TRANSACTION& transaction, KX_DBREAD& read, std::size_t placeholders,
              const KX_DBROW& values) {
    // The driver would quietly take the missing ones from the run before.
    if (values.size() != placeholders) return kxdbFail(transaction, kWrongNumber);
    read.bind(values);
    return true;
}

bool kxvmDbPrepare(KX_TRANSACTION& transaction, const std::string& sql) {
    if (!kxdbStartAnew(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;

    connection.statement = sql;
    connection.placeholders = kxdbPlaceholderCount(sql, connection.dialect);
    KX_DBERROR error;
    connection.prepared = kxdbWork(connection, [&] {
        connection.read = KX_DBREAD(connection);
        connection.read.tellExactly();
        return connection.read.prepare(sql, error);
    });
    return connection.prepared || kxdbFail(transaction, std::move(error));
}

bool kxvmDbDescribe(KX_TRANSACTION& transaction) {
    transaction.columns.clear();
    if (!StartPrepared(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    std::vector<KX_DBCOLUMN> columns;
    const bool isRead = kxdbTalk(transaction, [&](KX_TRANSACTION& own) {
        return kxdbDescribe(own, connection.read, connection.statement, columns);
    });
    transaction.columns = std::move(columns);
    return isRead;
}

bool kxvmDbExecute(KX_TRANSACTION& transaction, const KX_DBROW& values) {
    transaction.rowsAffected = 0;
    if (!StartPrepared(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    KX_DBERROR error;
    if (!kxdbBind(transaction, connection.read, connection.placeholders, values)) return false;
    if (!kxdbWork(connection, [&] { return connection.read.run(error); }))
        return kxdbFail(transaction, std::move(error));
    transaction.rowsAffected = connection.read.rowsAffected();
    return true;
}

namespace {

// False after an error.
bool RunOnce(KX_DBREAD& read, const KX_DBROW& values, KX_DBOUTCOME& outcome, KX_DBERROR& error) {
    read.bind(values);
    if (!read.run(error)) return false;
    outcome.rowsAffected = read.rowsAffected();
    if (read.types().empty()) return true;
    if (read.next(error)) {
        outcome.row.resize(read.types().size());
        read.eachCell(StoreCell{outcome.row, read.types()});
        outcome.hasMore = read.next(error);
    }
    read.finish();
    return !error.code;
}

}  // namespace

bool kxvmDbExecuteSome(KX_TRANSACTION& transaction, std::span<const KX_DBROW> values,
                       std::vector<KX_DBOUTCOME>& outcomes) {
    constexpr std::chrono::milliseconds kUnnoticed{10};
    outcomes.clear();
    if (!StartPrepared(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    KX_DBERROR error;
    const auto runSome = [&] {
        const auto end = std::chrono::steady_clock::now() + kUnnoticed;
        for (const KX_DBROW& each : values) {
            KX_DBOUTCOME outcome;
            if (each.size() != connection.placeholders) {
                error = {-1, kWrongNumber};
                return false;
            }
            if (!RunOnce(connection.read, each, outcome, error)) return false;
            const bool isMet = !outcome.row.empty() || outcome.rowsAffected == 1;
            outcomes.push_back(std::move(outcome));
            const bool isStopped = connection.writer && connection.writer->isStopped;
            if (!isMet || isStopped || std::chrono::steady_clock::now() >= end) break;
        }
        return true;
    };
    return kxdbWork(connection, runSome) || kxdbFail(transaction, std::move(error));
}

bool kxvmDbFetch(KX_TRANSACTION& transaction, KX_DBROW& row) {
    if (!kxdbStart(transaction)) return false;
    KX_DBREAD& read = transaction.connection->read;
    KX_DBERROR error;
    if (!read.next(error)) {
        if (error.code) kxdbFail(transaction, std::move(error));
        return false;
    }
    row.resize(read.types().size());
    read.eachCell(StoreCell{row, read.types()});
    return true;
}
