#include "database/quoting.h"

#include "connection.h"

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

std::string kxvmDbProcedureCall(KX_TRANSACTION& transaction, const std::string& procedure,
                                const std::vector<std::string>& values) {
    if (!transaction.connection) return {};
    const std::string full = procedure.substr(0, procedure.find(';'));
    const std::size_t dot = full.find('.');
    const KX_DBTABLE name = dot == std::string::npos ? KX_DBTABLE{full, {}}
                                                     : KX_DBTABLE{full.substr(dot + 1), full.substr(0, dot)};
    std::string call = kxvmDbQuoteName(transaction, name) + '(';
    for (std::size_t i = 0; i < values.size(); ++i) call += (i ? ", " : "") + values[i];
    call += ')';
    const QString driver = transaction.connection->database.driverName();
    if (driver == QLatin1String("QODBC")) return "{CALL " + call + '}';
    // Its functions are read like tables.
    return (driver == QLatin1String("QPSQL") ? "SELECT * FROM " : "CALL ") + call;
}

std::optional<std::string> kxvmDbQuoteValue(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                            const std::string& text) {
    if (isNumberType(type)) return isNumber(text) ? std::optional(text) : std::nullopt;
    // The driver knows whether a backslash means something to its database.
    QSqlField field(QString(), QMetaType(QMetaType::QString));
    field.setValue(QString::fromStdString(text));
    return transaction.connection->database.driver()->formatValue(field).toStdString();
}
