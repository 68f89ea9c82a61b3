#include "dialogs/datasource/value_in_sql.h"

#include <algorithm>
#include <cctype>

#include "ascii/ascii.h"
#include "database/quoting.h"
#include "database/select.h"
#include "database/sql_text.h"
#include "dialogs/datasource/arguments.h"
#include "engine/engine.h"
#include "engine/format/written_value.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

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

std::string_view WithoutBrackets(std::string_view text) {
    const bool isBracketed = text.starts_with('(') && text.ends_with(')');
    return isBracketed ? text.substr(1, text.size() - 2) : text;
}

bool IsColumn(const std::vector<std::string>& columns, std::string_view word) {
    return std::ranges::any_of(columns, [&](const std::string& column) {
        return kxdbIsSameWord(column, word) ||
               kxdbIsSameWord(std::string_view(column).substr(column.rfind('.') + 1), word);
    });
}

// More than a value, and nothing in it that SQL wouldn't know: a text of several words is no expression.
bool IsExpression(const std::vector<std::string>& columns, std::string_view text, KX_DBDIALECT dialect) {
    const std::vector<std::string_view> words = kxdbWords(text, dialect);
    const std::vector<std::string_view> arguments = kxdbArguments(text, dialect);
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

// The two ends of "1 and 5".
std::vector<std::string_view> EndsOf(std::string_view text) {
    constexpr std::string_view kAnd = " and ";
    for (std::size_t at = 0; at + kAnd.size() < text.size(); ++at)
        if (kxdbIsSameWord(text.substr(at, kAnd.size()), kAnd))
            return {ascii::trimmed(text.substr(0, at)), ascii::trimmed(text.substr(at + kAnd.size()))};
    return {};
}

}  // namespace

bool pzvIsExpression(std::string_view text, KX_DBDIALECT dialect) {
    if (kxdbReadColumnName(text, dialect)) return false;
    bool isBehindValue = false;
    bool isArgument = false;
    for (const std::string_view word : kxdbWords(text, dialect)) {
        const bool isSeparator = word == "(" || word == "," || kxdbIsSameWord(word, "and");
        const bool isSign = word == "-" || word == "+" || word == ":";
        const bool isValue = isArgument || ascii::isDigit(word[0]) || kxdbTextIn(word, dialect);
        if (word != ")" && !isSeparator && (isBehindValue || (!isSign && !isValue))) return true;
        isBehindValue = isValue || word == ")";
        isArgument = word == ":";
    }
    return false;
}

std::optional<std::string> pzvValueInSql(const KX_TRANSACTION& transaction, KX_DBTYPE type,
                                         const std::string& text) {
    const zve::Type asked = TypeOf(type);
    if (asked == zve::Type::String) return kxvmDbQuoteValue(transaction, KXDB_VARCHAR, text);
    const zve::Value value = zve::writtenValue(ascii::trimmed(text), asked);
    if (zve::isNull(value)) return std::nullopt;
    return kxvmDbQuoteValue(transaction, type, zve::plainText(value));
}

// What stands in a list, or at both ends of BETWEEN.
static std::vector<std::string_view> PartsOf(std::string_view typed, const std::string& comparison,
                                             zve::Type type) {
    if (comparison == "BETWEEN") return EndsOf(WithoutBrackets(typed));
    return comparison.ends_with("IN") ? zve::writtenList(WithoutBrackets(typed), type) : std::vector{typed};
}

// As this person writes those of the type. Any text would be one.
static bool AreValues(const KX_TRANSACTION& transaction, const PZV_COMPARED& with, std::string_view typed) {
    const auto parts = PartsOf(typed, with.comparison, TypeOf(with.type));
    return TypeOf(with.type) != zve::Type::String && !parts.empty() &&
           std::ranges::all_of(parts, [&](std::string_view part) {
               return pzvValueInSql(transaction, with.type, Bare(std::string(part))).has_value();
           });
}

// SQL would reckon with 12/31/49, or compare it as a text.
static bool LacksCentury(const PZV_COMPARED& with, std::string_view typed) {
    return !with.comparison.ends_with("LIKE") &&
           std::ranges::any_of(PartsOf(typed, with.comparison, TypeOf(with.type)), [&](auto part) {
               return zve::needsWholeYear(Bare(std::string(ascii::trimmed(part))), TypeOf(with.type));
           });
}

std::string pzvNoValueInSql(const std::string& text, const std::string& column, KX_DBTYPE type,
                            const std::string& comparison) {
    const std::string bare = Bare(std::string(ascii::trimmed(text)));
    return pzvFormatFromId(texts::kNoValue, {text, column}) +
           std::string(zve::faultOfDate(bare, TypeOf(type))) +
           (comparison.ends_with("IN") ? zve::faultOfList(WithoutBrackets(bare), TypeOf(type)) : "");
}

std::optional<std::string> pzvConditionInSql(const KX_TRANSACTION& transaction, KX_DBASKED asked,
                                             const std::string& text) {
    const bool isPattern = asked.comparison.ends_with("LIKE");
    const KX_DBTYPE type = isPattern ? KXDB_VARCHAR : asked.column.type;
    const auto value = pzvValueInSql(transaction, type, text);
    if (!value) return std::nullopt;
    // People read the SELECT: a number stays as they wrote it, unless the rows may show it rounded. So it is
    // with many digits, and with what is reckoned: 0.1 + 0.2 is a bit more than 0.3.
    constexpr std::ptrdiff_t kSureDigits = 14;
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    const bool isSure = kxdbReadColumnName(asked.name, dialect) &&
                        std::ranges::count_if(*value, ascii::isDigit) <= kSureDigits;
    const bool isDecimal = type == KXDB_DECIMAL && dialect.kind == KX_DBDIALECT::SQLITE;
    if (isDecimal || (type == KXDB_DOUBLE && isSure))
        return asked.name + ' ' + asked.comparison + ' ' + *value;
    const auto day = type == KXDB_DATETIME ? zve::writtenDay(text) : std::nullopt;
    asked.value = day ? zve::plainText(*day) : Bare(*value);
    return kxvmDbAsked(transaction, asked, [&] { return *value; });
}

std::string pzvSpelledOut(const KX_TRANSACTION& transaction, const KX_DBASKED& asked,
                          const std::string& text) {
    const std::string typed(ascii::trimmed(text));
    const zve::Type type = TypeOf(asked.column.type);
    if (typed.empty() || type == zve::Type::String || asked.comparison.ends_with("LIKE") ||
        asked.comparison.ends_with("NULL"))
        return {};
    const bool isBetween = asked.comparison == "BETWEEN", isIn = asked.comparison == "IN",
               isNotIn = asked.comparison == "NOT IN";
    std::string all;
    bool isUsual = true;
    for (const std::string_view each : PartsOf(typed, asked.comparison, type)) {
        const std::string value = Bare(std::string(each));
        KX_DBASKED one = asked;
        if (isBetween) one.comparison = all.empty() ? ">=" : "<=";
        if (isIn || isNotIn) one.comparison = isIn ? "=" : "<>";
        const auto condition = pzvConditionInSql(transaction, one, value);
        if (!condition) return {};
        isUsual &= *condition == one.name + ' ' + one.comparison + ' ' +
                                     pzvValueInSql(transaction, one.column.type, value).value_or("");
        all += (all.empty() ? "" : isIn ? " OR " : " AND ") + *condition;
    }
    if (isUsual) return {};
    return isIn ? '(' + all + ')' : all;
}

std::optional<std::string> pzvComparedInSql(const KX_TRANSACTION& transaction, const PZV_COMPARED& with,
                                            const std::string& text) {
    const std::string typed(ascii::trimmed(text));
    const bool isBetween = with.comparison == "BETWEEN", isList = with.comparison.ends_with("IN");
    if (typed.empty() || typed[0] == ':' || (typed[0] == '(' && !isList)) return typed;
    if (LacksCentury(with, typed)) return std::nullopt;
    if (with.wasExpression && !AreValues(transaction, with, typed)) return typed;
    if (isBetween || isList) {
        const std::string inner(WithoutBrackets(typed));
        const std::vector<std::string_view> words = kxdbWords(inner, kxvmDbDialect(transaction));
        if (words.empty()) return std::nullopt;
        if (isList && kxdbIsOneOf(words.front(), {"select", "with"})) return typed;
        // Texts in quotes may hold any separator.
        const bool isSql = inner.front() == '\'' && TypeOf(with.type) == zve::Type::String;
        if (isSql) return isList ? '(' + inner + ')' : inner;
        if (isList && !zve::faultOfList(inner, TypeOf(with.type)).empty()) return std::nullopt;
        std::string list;
        for (const std::string_view part :
             isBetween ? EndsOf(inner) : zve::writtenList(inner, TypeOf(with.type))) {
            const auto value =
                pzvComparedInSql(transaction, {with.type, "=", with.columns}, std::string(part));
            if (!value || value->empty()) return std::nullopt;
            list += (list.empty() ? "" : isBetween ? " AND " : ", ") + *value;
        }
        if (list.empty()) return std::nullopt;
        return isList ? '(' + list + ')' : list;
    }
    const bool isText = TypeOf(with.type) == zve::Type::String || with.comparison.ends_with("LIKE");
    if (!isText)
        if (const auto value = pzvValueInSql(transaction, with.type, Bare(typed))) return value;
    if (with.type == KXDB_LONG && kxdbIsOneOf(typed, {"true", "false"})) return typed;
    if (std::string_view("'\"`").find(typed[0]) != std::string_view::npos) return typed;
    if (IsExpression(with.columns, typed, kxvmDbDialect(transaction))) return typed;
    return isText ? pzvValueInSql(transaction, KXDB_VARCHAR, typed) : std::nullopt;
}
