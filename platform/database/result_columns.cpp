// What a statement's result has for columns: their names, and their types as far as the database tells them.
#include "connection.h"
#include "only_reads.h"
#include "sql_text.h"
#include "typed_values.h"
#include "types.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlField>
#include <QSqlRecord>

#include <sqlite3.h>

namespace {

std::string TextOrEmpty(const char* text) {
    return text ? text : "";
}

// Of SQLite's columns the driver forgets the declared types, so the statement itself is asked.
std::vector<KX_DBCOLUMN> EmbeddedColumns(sqlite3_stmt* statement) {
    std::vector<KX_DBCOLUMN> columns(sqlite3_column_count(statement));
    for (int i = 0; i < int(columns.size()); ++i) {
        columns[i].name = TextOrEmpty(sqlite3_column_name(statement, i));
        columns[i].table = TextOrEmpty(sqlite3_column_table_name(statement, i));
        columns[i].stored = TextOrEmpty(sqlite3_column_origin_name(statement, i));
        const std::string declared = TextOrEmpty(sqlite3_column_decltype(statement, i));
        // "CREATE TABLE … AS" declares amounts and days alike.
        columns[i].expression = declared.empty() || declared == "NUM";
        kxdbApplyDeclaredType(declared, columns[i]);
    }
    return columns;
}

std::vector<KX_DBCOLUMN> RecordColumns(const QSqlQuery& query) {
    const QSqlRecord record = query.record();
    const QSqlDriver::DbmsType database = query.driver()->dbmsType();
    std::vector<KX_DBCOLUMN> columns(record.count());
    for (int i = 0; i < record.count(); ++i) {
        const QSqlField field = record.field(i);
        columns[i].name = field.name().toStdString();
        columns[i].table = field.tableName().toStdString();
        kxdbApplyFieldType(field, database, columns[i]);
    }
    return columns;
}

}  // namespace

std::vector<KX_DBCOLUMN> kxdbColumnsOf(const QSqlQuery& query, bool embedded) {
    return embedded ? EmbeddedColumns(kxdbEmbeddedStatement(query)) : RecordColumns(query);
}

namespace {

// MariaDB's driver takes all that compares byte by byte for bytes. The server itself knows the texts among
// them.
void FindTexts(const KX_DBCONNECTION& connection, const std::string& sql, std::vector<KX_DBCOLUMN>& columns) {
    std::string names, questions;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const std::string name = 'c' + std::to_string(i);
        names += (i ? ", " : "") + name;
        if (columns[i].type == KXDB_BLOB)
            questions += (questions.empty() ? "" : ", ") + ("charset(max(" + name) + "))";
    }
    if (questions.empty()) return;
    QSqlQuery query = kxdbNewQuery(connection);
    query.prepare(QString::fromStdString("WITH kx_found (" + names + ") AS (" +
                                         kxdbWithoutRows(sql, connection.dialect) + "\n) SELECT " +
                                         questions + " FROM kx_found"));
    if (!kxdbRunWithNulls(query, kxdbPlaceholderCount(sql, connection.dialect)) || !query.next()) return;
    int answer = 0;
    for (KX_DBCOLUMN& column : columns) {
        if (column.type != KXDB_BLOB) continue;
        const QString letters = query.value(answer++).toString();
        if (!letters.isEmpty() && letters != "binary") kxdbUseAsText(column);
    }
}

// Types that are lists of names, which PostgreSQL describes as texts of any length.
void FindLists(const KX_DBCONNECTION& connection, const QSqlRecord& record,
               std::vector<KX_DBCOLUMN>& columns) {
    constexpr int kFirstOwnType = 16384;  // made in that database
    QStringList types;
    for (int i = 0; i < record.count(); ++i)
        if (const int type = record.field(i).typeID(); type >= kFirstOwnType) types += QString::number(type);
    if (types.isEmpty()) return;
    QSqlQuery query(connection.database);
    query.exec("SELECT enumtypid, max(length(enumlabel)) FROM pg_enum WHERE enumtypid IN (" +
               types.join(',') + ") GROUP BY enumtypid");
    while (query.next())
        for (int i = 0; i < record.count(); ++i) {
            if (record.field(i).typeID() != query.value(0).toInt()) continue;
            columns[std::size_t(i)].type = KXDB_VARCHAR;
            columns[std::size_t(i)].length = query.value(1).toUInt();
        }
}

std::vector<KX_DBORIGIN> OriginsOf(const QSqlQuery& query) {
    const KX_DBSERVERROWS rows(query);
    std::vector<KX_DBORIGIN> origins;
    for (int i = 0; rows && i < query.record().count(); ++i) origins.push_back(rows.origin(i));
    return origins;
}

// One server's driver takes the name that a statement gives a table for its own.
void FindStoredNames(const KX_DBCONNECTION& connection, const std::vector<KX_DBORIGIN>& origins,
                     std::vector<KX_DBCOLUMN>& columns) {
    QStringList numbers;
    for (std::size_t i = 0; i < origins.size(); ++i) {
        const KX_DBORIGIN& origin = origins[i];
        if (origin.tableNumber)
            numbers += QString("(%1,%2)").arg(origin.tableNumber).arg(origin.columnNumber);
        if (connection.isKind("QMYSQL")) columns[i].table = origin.table;
        columns[i].stored = origin.column;
    }
    if (numbers.isEmpty()) return;
    QSqlQuery query(connection.database);
    query.exec("SELECT attrelid, attnum, attname FROM pg_attribute WHERE (attrelid, attnum) IN (" +
               numbers.join(',') + ')');
    while (query.next())
        for (std::size_t i = 0; i < origins.size(); ++i)
            if (origins[i].tableNumber == query.value(0).toUInt() &&
                origins[i].columnNumber == query.value(1).toInt())
                columns[i].stored = query.value(2).toString().toStdString();
}

// Servers know the columns only of a statement that ran.
bool DescribeOnServer(KX_TRANSACTION& transaction, const std::string& sql,
                      std::vector<KX_DBCOLUMN>& columns) {
    KX_DBCONNECTION& connection = *transaction.connection;
    const KX_DBREADONLY guard(connection, sql);
    KX_DBREAD read(connection);
    KX_DBERROR error = guard.error();
    bool ran = !error.code && read.prepare(kxdbWithoutRows(sql, connection.dialect), error);
    if (ran) {
        read.bind(KX_DBROW(kxdbPlaceholderCount(sql, connection.dialect)));
        ran = read.run(error);
    }
    if (ran) columns = RecordColumns(read.query());
    const QSqlRecord record = ran ? read.query().record() : QSqlRecord();
    const std::vector<KX_DBORIGIN> origins = ran ? OriginsOf(read.query()) : std::vector<KX_DBORIGIN>();
    read.finish();
    FindStoredNames(connection, origins, columns);
    if (connection.isKind("QPSQL")) FindLists(connection, record, columns);
    if (ran && connection.isKind("QMYSQL")) FindTexts(connection, read.text(), columns);
    kxdbApplyRounding(sql, connection.dialect, columns);
    return ran || kxdbFail(transaction, std::move(error));
}

}  // namespace

bool kxdbDescribe(KX_TRANSACTION& transaction, KX_DBREAD& read, const std::string& sql,
                  std::vector<KX_DBCOLUMN>& columns) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    if (!connection.embedded()) return DescribeOnServer(transaction, sql, columns);
    columns = kxdbColumnsOf(read.query(), true);
    if (sqlite3_stmt_readonly(kxdbEmbeddedStatement(read.query())))
        kxdbTypeExpressions(connection, read.query(), kxdbPlaceholderCount(sql, connection.dialect), columns);
    return true;
}

// PostgreSQL refuses a statement when it can't tell the type of a value, and takes those that are counted
// with for whole numbers.
static bool DescribeWithTypes(KX_TRANSACTION& transaction, const std::string& sql,
                              const std::function<bool(const std::string& typed)>& describe) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    if (!connection.isKind("QPSQL")) return describe(sql);
    std::string last;
    using enum KX_DBTRIAL;
    // A statement that is wrong in any case is refused for what the person wrote, not for a type of ours.
    for (const KX_DBTRIAL trial : {DECIMALS, WHOLE, NONE, DAYS, NONE}) {
        const std::string typed = kxdbWithTrialTypes(sql, connection.dialect, trial);
        if (typed == last) continue;
        last = typed;
        kxdbClearError(transaction);
        const auto kept = kxdbKeepOpenTransaction(connection);
        if (describe(typed)) return true;
    }
    return false;
}

std::vector<KX_DBCOLUMN> kxvmDbResultColumns(KX_TRANSACTION& transaction, const std::string& sql) {
    if (!kxdbStartAnew(transaction)) return {};
    const KX_DBCONNECTION& connection = *transaction.connection;
    std::vector<KX_DBCOLUMN> columns;
    kxdbTalk(transaction, [&](KX_TRANSACTION& own) {
        return DescribeWithTypes(own, sql, [&](const std::string& typed) {
            KX_DBREAD read(connection);
            if (!kxdbPrepareOnly(own, read, typed, KX_DBMAY::READ)) return false;
            if (!connection.embedded()) return kxdbDescribe(own, read, typed, columns);
            columns = kxdbColumnsOf(read.query(), true);
            return true;
        });
    });
    return columns;
}

bool kxvmDbDescribeSelect(KX_TRANSACTION& transaction, const std::string& sql) {
    transaction.columns.clear();
    if (!kxdbStartAnew(transaction)) return false;
    const KX_DBCONNECTION& connection = *transaction.connection;
    std::vector<KX_DBCOLUMN> columns;
    const bool isRead = kxdbTalk(transaction, [&](KX_TRANSACTION& own) {
        return DescribeWithTypes(own, sql, [&](const std::string& typed) {
            KX_DBREAD read(connection);
            return kxdbPrepareOnly(own, read, typed, KX_DBMAY::READ) &&
                   kxdbDescribe(own, read, typed, columns);
        });
    });
    transaction.columns = std::move(columns);
    return isRead;
}
