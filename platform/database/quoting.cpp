#include "database/quoting.h"

#include "connection.h"

#include <QDateTime>
#include <QSqlDriver>
#include <QSqlField>

#include <sqlite3.h>

#include <algorithm>
#include <cctype>

namespace {

bool isNumberType(KX_DBTYPE type) {
    constexpr KX_DBTYPE numbers[] = {KXDB_DOUBLE, KXDB_DECIMAL, KXDB_LONG, KXDB_ULONG, KXDB_REAL};
    return std::find(std::begin(numbers), std::end(numbers), type) != std::end(numbers);
}

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

// "-12.5": nothing that could go on as anything else.
bool isNumber(std::string_view text) {
    if (!text.empty() && (text[0] == '-' || text[0] == '+')) text.remove_prefix(1);
    const auto dots = std::count(text.begin(), text.end(), '.');
    const auto digits = std::count_if(text.begin(), text.end(), isDigit);
    return digits > 0 && dots <= 1 && std::size_t(dots + digits) == text.size();
}

bool isPlainName(const std::string& name) {
    const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    return !name.empty() && !isDigit(name[0]) && std::all_of(name.begin(), name.end(), isPlain) &&
           !sqlite3_keyword_check(name.data(), int(name.size()));
}

}  // namespace

std::string kxvmDbQuoteName(const KX_TRANSACTION& transaction, const std::string& name) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    // Other databases have more words than are known here.
    if (connection.embedded() && isPlainName(name)) return name;
    return connection.database.driver()
        ->escapeIdentifier(QString::fromStdString(name), QSqlDriver::FieldName)
        .toStdString();
}

std::string kxvmDbQuoteName(const KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    const std::string name = kxvmDbQuoteName(transaction, table.name);
    return table.owner.empty() ? name : kxvmDbQuoteName(transaction, table.owner) + '.' + name;
}

namespace {

// Where "=" alone wouldn't find a value again that was read before.
struct Comparison {
    const char* driver;
    KX_DBTYPE type;
    const char* text;  // %1: the column
};
constexpr Comparison comparisons[] = {
    {"QSQLITE", KXDB_LONGTEXT, "%1 = ? COLLATE BINARY"},
    // A column without a type has numbers that are equal to no text.
    {"QSQLITE", KXDB_DECIMAL, "%1 = CAST(? AS NUMERIC)"},
    // It has no dates of its own, but texts in any of several forms.
    {"QSQLITE", KXDB_DATE, "? IN (%1, date(%1))"},
    {"QSQLITE", KXDB_TIME, "strftime('%H:%M:%f', %1) = strftime('%H:%M:%f', ?)"},
    {"QSQLITE", KXDB_DATETIME, "strftime('%Y-%m-%d %H:%M:%f', %1) = strftime('%Y-%m-%d %H:%M:%f', ?)"},
    {"QPSQL", KXDB_TIME, "abs(extract(epoch FROM %1 - ?)) < 0.001"},
    // Some of its types can't be compared by themselves.
    {"QPSQL", KXDB_LONGTEXT, "CAST(%1 AS text) = ?"},
    {"QMYSQL", KXDB_REAL, "abs(%1 - ?) <= abs(%1) / 1000000"},
    {"QMYSQL", KXDB_LONGTEXT, "CAST(CONVERT(%1 USING utf8mb4) AS BINARY) = ?"},
};

// Servers keep microseconds, their drivers give milliseconds.
std::string isAboutMoment(const std::string& column, const std::string& moment, KX_DBROW& values) {
    const QDateTime read = QDateTime::fromString(QString::fromStdString(moment), Qt::ISODateWithMs);
    for (const int milliseconds : {-1, 1})
        values.push_back(read.addMSecs(milliseconds).toString(u"yyyy-MM-dd HH:mm:ss.zzz").toStdString());
    return column + " > ? AND " + column + " < ?";
}

}  // namespace

std::string kxvmDbIsStill(const KX_TRANSACTION& transaction, const KX_DBSTORED& stored,
                          const KX_DBVALUE& value, KX_DBROW& values) {
    const auto& [column, type, decimals] = stored;
    if (value == KX_DBVALUE()) return column + " IS NULL";
    const KX_DBCONNECTION& connection = *transaction.connection;
    const auto* const text = std::get_if<std::string>(&value);
    if (text && type == KXDB_DATETIME && !connection.embedded()) return isAboutMoment(column, *text, values);
    values.push_back(value);
    // It computes with doubles, and a rounded value stands for all that show the same.
    if (type == KXDB_DECIMAL && decimals && connection.embedded())
        return "abs(" + column + " - CAST(? AS NUMERIC)) * 1e" + std::to_string(*decimals) + " < 0.6";
    for (const Comparison& comparison : comparisons)
        if (comparison.type == type && connection.isKind(comparison.driver))
            return QString(comparison.text).arg(QString::fromStdString(column)).toStdString();
    return column + " = ?";
}

std::optional<std::string> kxvmDbQuoteValue(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                            const std::string& text) {
    if (isNumberType(type)) return isNumber(text) ? std::optional(text) : std::nullopt;
    // The driver knows whether a backslash means something to its database.
    QSqlField field(QString(), QMetaType(QMetaType::QString));
    field.setValue(QString::fromStdString(text));
    return transaction.connection->database.driver()->formatValue(field).toStdString();
}

std::string kxvmDbMomentType(const KX_TRANSACTION& transaction) {
    // What is called a timestamp there begins in 1970.
    const bool isOther = transaction.connection && transaction.connection->isKind("QMYSQL");
    return isOther ? "DATETIME(6)" : "TIMESTAMP";
}
