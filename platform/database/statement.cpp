#include "connection.h"
#include "types.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlField>
#include <QSqlRecord>
#include <QSqlResult>

#include <sqlite3.h>

#include <algorithm>

sqlite3_stmt* kxdbEmbeddedStatement(const QSqlQuery& query) {
    const QVariant handle = query.result()->handle();
    return *static_cast<sqlite3_stmt* const*>(handle.constData());
}

namespace {

// The driver's own record forgets the declared types, so the statement itself is asked.
std::string textOrEmpty(const char* text) {
    return text ? text : "";
}

std::vector<KX_DBCOLUMN> embeddedColumns(sqlite3_stmt* statement) {
    std::vector<KX_DBCOLUMN> columns(sqlite3_column_count(statement));
    for (int i = 0; i < int(columns.size()); ++i) {
        columns[i].name = textOrEmpty(sqlite3_column_name(statement, i));
        columns[i].table = textOrEmpty(sqlite3_column_table_name(statement, i));
        const char* declared = sqlite3_column_decltype(statement, i);
        columns[i].expression = !declared;
        kxdbApplyDeclaredType(textOrEmpty(declared), columns[i]);
    }
    return columns;
}

std::vector<KX_DBCOLUMN> recordColumns(const QSqlRecord& record) {
    std::vector<KX_DBCOLUMN> columns(record.count());
    for (int i = 0; i < record.count(); ++i) {
        const QSqlField field = record.field(i);
        columns[i].name = field.name().toStdString();
        columns[i].table = field.tableName().toStdString();
        kxdbApplyFieldType(field, columns[i]);
    }
    return columns;
}

std::vector<KX_DBCOLUMN> columnsOf(const KX_DBCONNECTION& connection, const QSqlQuery& query) {
    return connection.embedded() ? embeddedColumns(kxdbEmbeddedStatement(query))
                                 : recordColumns(query.record());
}

bool runWithNulls(QSqlQuery& query, std::size_t placeholders) {
    for (std::size_t i = 0; i < placeholders; ++i) query.bindValue(int(i), kxdbToVariant({}));
    return query.exec();
}

// An expression has no declared type; its first value tells.
void sampleExpressions(QSqlQuery& query, std::size_t placeholders, std::vector<KX_DBCOLUMN>& columns) {
    const auto isExpression = [](const KX_DBCOLUMN& column) { return column.expression; };
    if (std::none_of(columns.begin(), columns.end(), isExpression) ||
        !sqlite3_stmt_readonly(kxdbEmbeddedStatement(query)))
        return;
    if (runWithNulls(query, placeholders) && query.next())
        for (std::size_t i = 0; i < columns.size(); ++i)
            if (columns[i].expression) kxdbApplyValueType(query.value(int(i)), columns[i]);
    query.finish();
}

}  // namespace

std::size_t kxdbPlaceholderCount(const std::string& sql) {
    std::size_t count = 0;
    for (std::size_t at = 0; at < sql.size(); ++at) {
        const char c = sql[at];
        const std::string_view rest = std::string_view(sql).substr(at);
        std::size_t end = at;
        if (c == '\'' || c == '"' || c == '`')
            end = sql.find(c, at + 1);
        else if (rest.starts_with("--"))
            end = sql.find('\n', at);
        else if (rest.starts_with("/*"))
            end = sql.find("*/", at + 2);
        else if (c == '?')
            ++count;
        if (end == std::string::npos) break;
        at = end;
    }
    return count;
}

// Only the embedded database reads row by row while other statements run; elsewhere the driver takes all rows
// at once.
QSqlQuery kxdbNewQuery(const KX_DBCONNECTION& connection) {
    QSqlQuery query(connection.database);
    query.setForwardOnly(connection.embedded());
    query.setNumericalPrecisionPolicy(QSql::HighPrecision);
    return query;
}

bool kxdbBind(KX_TRANSACTION& transaction, QSqlQuery& query, std::size_t placeholders,
              const KX_DBROW& values) {
    // The driver would quietly take the missing ones from the run before.
    if (values.size() != placeholders)
        return kxdbFail(transaction, "The statement needs another number of values.");
    for (std::size_t i = 0; i < values.size(); ++i) query.bindValue(int(i), kxdbToVariant(values[i]));
    return true;
}

std::vector<bool> kxdbDecimals(const KX_DBCONNECTION& connection, const QSqlQuery& query) {
    std::vector<bool> decimals;
    for (const KX_DBCOLUMN& column : columnsOf(connection, query))
        decimals.push_back(column.type == KXDB_DECIMAL);
    return decimals;
}

bool kxdbDescribeQuery(KX_DBCONNECTION& connection, QSqlQuery& query, std::size_t placeholders,
                       std::vector<KX_DBCOLUMN>& columns) {
    if (connection.embedded()) {
        columns = embeddedColumns(kxdbEmbeddedStatement(query));
        sampleExpressions(query, placeholders, columns);
        return true;
    }
    // Other drivers know the columns only of a statement that ran; what it did is undone.
    const bool guard = !connection.inTransaction && connection.database.transaction();
    const bool ran = runWithNulls(query, placeholders);
    if (ran) columns = recordColumns(query.record());
    query.finish();
    if (guard) connection.database.rollback();
    return ran;
}

bool kxvmDbPrepare(KX_TRANSACTION& transaction, const std::string& sql) {
    if (!kxdbStart(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    connection.decimals.clear();
    connection.placeholders = kxdbPlaceholderCount(sql);
    connection.query = kxdbNewQuery(connection);
    return connection.query.prepare(QString::fromStdString(sql)) ||
           kxdbFail(transaction, connection.query.lastError());
}

bool kxvmDbDescribe(KX_TRANSACTION& transaction) {
    transaction.columns.clear();
    if (!kxdbStart(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    return kxdbDescribeQuery(connection, connection.query, connection.placeholders, transaction.columns) ||
           kxdbFail(transaction, connection.query.lastError());
}

bool kxvmDbExecute(KX_TRANSACTION& transaction, const KX_DBROW& values) {
    transaction.rowsAffected = 0;
    if (!kxdbStart(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    if (!kxdbBind(transaction, connection.query, connection.placeholders, values)) return false;
    if (!connection.query.exec()) return kxdbFail(transaction, connection.query.lastError());

    transaction.rowsAffected = std::max(connection.query.numRowsAffected(), 0);
    connection.decimals.clear();
    if (connection.query.isSelect()) connection.decimals = kxdbDecimals(connection, connection.query);
    return true;
}

bool kxvmDbFetch(KX_TRANSACTION& transaction, KX_DBROW& row) {
    if (!kxdbStart(transaction)) return false;
    KX_DBCONNECTION& connection = *transaction.connection;
    if (!connection.query.next()) {
        if (connection.query.lastError().isValid()) kxdbFail(transaction, connection.query.lastError());
        return false;
    }
    row.resize(connection.decimals.size());
    for (std::size_t i = 0; i < row.size(); ++i)
        row[i] = kxdbFromVariant(connection.query.value(int(i)), connection.decimals[i]);
    return true;
}
