#include "database/quoting.h"

#include "ascii/ascii.h"
#include "connection.h"
#include "database/words.h"

#include <QByteArray>
#include <QLocale>

#include <sqlite3.h>

#include <algorithm>
#include <charconv>

namespace {

bool IsNumberType(KX_DBTYPE type) {
    constexpr KX_DBTYPE kNumbers[] = {KXDB_DOUBLE, KXDB_DECIMAL, KXDB_LONG, KXDB_ULONG, KXDB_REAL};
    return std::find(std::begin(kNumbers), std::end(kNumbers), type) != std::end(kNumbers);
}

// "-12.5", "1e-10": nothing that could go on as anything else.
bool IsNumber(std::string_view text) {
    if (!text.empty() && (text[0] == '-' || text[0] == '+')) text.remove_prefix(1);
    if (text.empty() || (text[0] != '.' && !ascii::isDigit(text[0]))) return false;
    double number = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    return fault != std::errc::invalid_argument && end == text.data() + text.size();
}

// PostgreSQL takes capitals for small letters.
bool IsPlainName(const KX_DBCONNECTION& connection, const std::string& name) {
    const bool hasCapitals = !connection.isKind("QPSQL");
    const auto isPlain = [&](char c) {
        return ascii::isDigit(c) || c == '_' || (c >= 'a' && c <= 'z') ||
               (hasCapitals && c >= 'A' && c <= 'Z');
    };
    if (name.empty() || ascii::isDigit(name[0]) || !std::ranges::all_of(name, isPlain)) return false;
    if (connection.embedded()) return !sqlite3_keyword_check(name.data(), int(name.size()));
    const auto isName = [&](const std::string& word) { return ascii::sameName(word, name); };
    return !connection.words.empty() && std::ranges::none_of(connection.words, isName);
}

}  // namespace

// The drivers take a dot in a name for one between two.
std::string kxdbQuoted(const KX_DBCONNECTION& connection, std::string_view name) {
    const char quote = connection.isKind("QMYSQL") ? '`' : '"';
    std::string quoted(1, quote);
    for (const char c : name) quoted.append(c == quote ? 2 : 1, c);
    return quoted + quote;
}

static std::string Quoted(std::string_view text, bool hasEscapes) {
    std::string literal = "'";
    for (const char c : text) literal.append(c == '\'' || (c == '\\' && hasEscapes) ? 2 : 1, c);
    return literal + '\'';
}

std::string kxdbLiteral(const KX_DBVALUE& value, KX_DBDIALECT dialect) {
    const bool isPostgres = dialect.kind == KX_DBDIALECT::POSTGRES;
    // A procedure may have changed how PostgreSQL's session reads a backslash: behind an E it means the same
    // in any.
    const auto quoted = [&](std::string_view text) {
        const bool hasBackslash = text.find('\\') != text.npos;
        return isPostgres && hasBackslash ? " E" + Quoted(text, true) : Quoted(text, dialect.hasEscapes);
    };
    // PostgreSQL finds out the type of a text by itself, but takes no number for a truth value.
    const auto number = [&](const std::string& text) { return isPostgres ? quoted(text) : text; };
    const auto inHex = [&](const std::string& bytes) {
        const std::string digits = QByteArray::fromStdString(bytes).toHex().toStdString();
        return isPostgres ? quoted("\\x" + digits) : "x'" + digits + '\'';
    };
    // None of PostgreSQL's texts has a zero: such a one came as bytes.
    if (const auto* text = std::get_if<std::string>(&value))
        return isPostgres && text->find('\0') != text->npos ? inHex(*text) : quoted(*text);
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return number(std::to_string(*whole));
    if (const auto* real = std::get_if<double>(&value))
        return number(QString::number(*real, 'g', QLocale::FloatingPointShortest).toStdString());
    if (const auto* bytes = std::get_if<KX_DBBYTES>(&value)) return inHex(bytes->data);
    return "NULL";
}

std::string kxvmDbQuoteName(const KX_TRANSACTION& transaction, const std::string& name) {
    const KX_DBCONNECTION& connection = *transaction.connection;
    return IsPlainName(connection, name) ? name : kxdbQuoted(connection, name);
}

std::string kxvmDbQuoteName(const KX_TRANSACTION& transaction, const KX_DBTABLE& table) {
    const std::string name = kxvmDbQuoteName(transaction, table.name);
    return table.owner.empty() ? name : kxvmDbQuoteName(transaction, table.owner) + '.' + name;
}

KX_DBTABLE kxvmDbTableIn(const std::string& full) {
    const std::size_t dot = full.find('.');
    return dot == std::string::npos ? KX_DBTABLE{full, {}}
                                    : KX_DBTABLE{full.substr(dot + 1), full.substr(0, dot)};
}

std::string kxvmDbColumnIn(const std::string& table, const std::string& full) {
    const std::string prefix = table + '.';
    return full.starts_with(prefix) ? full.substr(prefix.size()) : full.substr(full.rfind('.') + 1);
}

std::string kxvmDbNameIn(const KX_TRANSACTION& transaction, std::string_view word) {
    return kxdbNameIn(word, kxvmDbDialect(transaction));
}

std::optional<std::string> kxvmDbQuoteValue(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                            const std::string& text) {
    if (IsNumberType(type)) return IsNumber(text) ? std::optional(text) : std::nullopt;
    return Quoted(text, kxvmDbDialect(transaction).hasEscapes);
}

std::string kxvmDbMomentType(const KX_TRANSACTION& transaction) {
    // What MariaDB calls a timestamp begins in 1970.
    const bool isMySql = transaction.connection && transaction.connection->isKind("QMYSQL");
    return isMySql ? "DATETIME(6)" : "TIMESTAMP";
}

std::uint32_t kxvmDbTextRoom(const KX_TRANSACTION& transaction) {
    constexpr std::uint32_t kUsual = 10'000'000;
    constexpr std::uint32_t kOther = 16'000;  // 64 KB, with four for each character and some for other values
    return transaction.connection && transaction.connection->isKind("QMYSQL") ? kOther : kUsual;
}
