#include "dialogs/datasource/value_in_sql.h"

#include <algorithm>
#include <cctype>

#include "ascii/ascii.h"
#include "database/quoting.h"
#include "database/sql_text.h"
#include "dialogs/datasource/arguments.h"
#include "engine/engine.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"

namespace {

zve::Type TypeOf(KX_DBTYPE type) {
    const zve::Type asked = zve::argumentReference(pzvArgumentType(type), 0).type;
    return zve::isNumeric(asked) ? zve::Type::Decimal : asked;
}

// Without the quotes that some put around dates.
std::string Bare(const std::string& text) {
    const bool isQuoted = text.size() > 1 && text.front() == '\'' && text.back() == '\'';
    return isQuoted ? text.substr(1, text.size() - 2) : text;
}

bool IsColumn(const std::vector<std::string>& columns, std::string_view word) {
    return std::ranges::any_of(columns, [&](const std::string& column) {
        return kxdbIsSameWord(column, word) ||
               kxdbIsSameWord(std::string_view(column).substr(column.rfind('.') + 1), word);
    });
}

// More than a value, and nothing in it that SQL wouldn't know: a text of several words is no expression.
bool IsExpression(const std::vector<std::string>& columns, std::string_view text) {
    const std::vector<std::string_view> words = kxdbWords(text);
    const std::vector<std::string_view> arguments = kxdbArguments(text);
    bool hasName = false;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        const bool isWord = std::isalpha(static_cast<unsigned char>(word[0])) || word[0] == '_' ||
                            word[0] == '"' || word[0] == '`';
        const bool isLast = i + 1 == words.size();
        const bool isCall = isWord && !isLast && words[i + 1] == "(" && words[i + 1].begin() == word.end();
        const bool isTable = isWord && !isLast && words[i + 1] == ".";
        const bool isArgument = i > 0 && words[i - 1] == ":" && !arguments.empty();
        const bool isKnown = isCall || isTable || isArgument || IsColumn(columns, word) ||
                             kxdbIsOneOf(word, {"current_date", "current_time", "current_timestamp",
                                                "current_user", "localtime", "localtimestamp", "null"});
        if (isWord && !isKnown) return false;
        if (word[0] == '\'' && (word.size() < 2 || word.back() != '\'')) return false;
        hasName |= isKnown;
    }
    return hasName;
}

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    for (std::size_t at = 0; at <= text.size();) {
        std::size_t end = at;
        while (end < text.size() && !kxdbIsSameWord(text.substr(end, separator.size()), separator)) ++end;
        parts.emplace_back(ascii::trimmed(text.substr(at, end - at)));
        at = end + separator.size();
    }
    return parts;
}

// Who writes fractions with a comma puts a blank behind those of a list.
std::string_view ListSeparator(std::string_view text) {
    if (text.find(';') != text.npos) return ";";
    return zve::formatSettings().decimalPoint == ',' ? ", " : ",";
}

}  // namespace

std::optional<std::string> pzvValueInSql(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                         const std::string& text) {
    const zve::Type asked = TypeOf(type);
    if (asked == zve::Type::String) return kxvmDbQuoteValue(transaction, KXDB_VARCHAR, text);
    const zve::Value value = zve::writtenValue(ascii::trimmed(text), asked);
    if (zve::isNull(value)) return std::nullopt;
    return kxvmDbQuoteValue(transaction, type, zve::plainText(value));
}

std::optional<std::string> pzvComparedInSql(const KX_TRANSACTION& transaction, const PZV_COMPARED& with,
                                            const std::string& text) {
    const std::string typed(ascii::trimmed(text));
    const bool isBetween = with.comparison == "BETWEEN", isList = with.comparison.ends_with("IN");
    if (typed.empty() || typed[0] == ':' || (typed[0] == '(' && !isList)) return typed;
    if (isBetween || isList) {
        const bool isBracketed = typed.front() == '(' && typed.back() == ')';
        const std::string inner = isBracketed ? typed.substr(1, typed.size() - 2) : typed;
        if (isList && kxdbIsOneOf(kxdbWords(inner + ' ').front(), {"select", "with"})) return typed;
        std::string list;
        for (const std::string& part : Split(inner, isBetween ? " and " : ListSeparator(inner))) {
            const auto value = pzvComparedInSql(transaction, {with.type, "=", with.columns}, part);
            if (!value || value->empty()) return std::nullopt;
            list += (list.empty() ? "" : isBetween ? " AND " : ", ") + *value;
        }
        return isList ? '(' + list + ')' : list;
    }
    const bool isText = TypeOf(with.type) == zve::Type::String || with.comparison.ends_with("LIKE");
    if (!isText)
        if (const auto value = pzvValueInSql(transaction, with.type, Bare(typed))) return value;
    if (std::string_view("'\"`").find(typed[0]) != std::string_view::npos) return typed;
    if (IsExpression(with.columns, typed)) return typed;
    return isText ? pzvValueInSql(transaction, KXDB_VARCHAR, typed) : std::nullopt;
}
