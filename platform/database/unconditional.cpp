#include "unconditional.h"

#include "ascii/ascii.h"
#include "connection.h"
#include "types.h"
#include "words.h"

#include <sqlite3.h>

#include <algorithm>

namespace {

constexpr KX_DBDIALECT kSqlite{KX_DBDIALECT::SQLITE};

class Writer {
  public:
    explicit Writer(std::string_view select) : words_(kxdbWords(select, kSqlite)) {
        words_.push_back(select.substr(select.size()));
        for (std::size_t i = 1; i + 1 < words_.size(); ++i)
            if (kxdbIsSameWord(words_[i], "as") && kxdbIsOneOf(words_[i + 1], {"(", "materialized", "not"}))
                made_.push_back(nameBefore(i));
    }

    // All up to one of the words or the end of the brackets; neither is taken.
    std::string upTo(std::initializer_list<std::string_view> ends) {
        std::string text;
        while (!isAtEnd() && !isAt({")"}) && !isAt(ends)) text += piece();
        return text;
    }

  private:
    bool isAtEnd() const { return at_ + 1 == words_.size(); }
    bool isAt(std::initializer_list<std::string_view> words) const { return kxdbIsOneOf(words_[at_], words); }
    bool isAtCall(std::initializer_list<std::string_view> functions) const {
        return isAt(functions) && words_[at_ + 1] == "(";
    }
    bool isBeforeRealTable() const {
        return words_[at_ + 1] == "." && kxdbIsSameWord(kxdbNameIn(words_[at_], kSqlite), "main");
    }
    bool isBehind(std::initializer_list<std::string_view> words) const {
        return at_ > 0 && kxdbIsOneOf(words_[at_ - 1], words);
    }
    bool isBehindCall() const { return isBehind({")"}); }
    static bool isNumber(std::string_view word) {
        return !word.empty() && (ascii::isDigit(word[0]) || (word[0] == '.' && word.size() > 1));
    }
    bool isAtDifference() const {
        if (!isAt({"-"}) || words_[at_ + 1] == ">" || at_ == 0 || isBehind({"(", ","})) return false;
        const std::string_view before = words_[at_ - 1];
        return !isNumber(before) || ascii::isDigit(before.back());  // and not within "1e-5"
    }
    bool isAtFactor() const {
        const std::string_view word = words_[at_];
        const bool isSecond = isBehind({"*"}) || (isBehind({"-", "+"}) && at_ > 1 && words_[at_ - 2] == "*");
        return isNumber(word) && ascii::isDigit(word.back()) && (isSecond || words_[at_ + 1] == "*");
    }

    // The name before a bracket: it stands there as "name AS (" or "name (columns) AS (".
    std::string nameBefore(std::size_t at) const {
        std::size_t name = at - 1;
        if (words_[name] == ")")
            while (name > 0 && words_[name--] != "(") continue;
        return kxdbNameIn(words_[name], kSqlite);
    }
    // Whether the rest of the brackets reads what the statement itself makes: its rows may have no end.
    bool readsMade() const {
        int depth = 0;
        for (std::size_t i = at_; i + 1 < words_.size() && depth >= 0; ++i) {
            depth += words_[i] == "(" ? 1 : words_[i] == ")" ? -1 : 0;
            const std::string name = kxdbNameIn(words_[i], kSqlite);
            if (std::ranges::any_of(made_, [&](const auto& made) { return kxdbIsSameWord(made, name); }))
                return true;
        }
        return false;
    }

    // The next one, with the blanks and comments behind it.
    std::string word() {
        if (isAtEnd()) return {};
        const char* const begin = words_[at_++].data();
        return {begin, words_[at_].data()};
    }

    std::string piece() {
        if (isBeforeRealTable()) {
            word();
            word();
            return {};
        }
        if (isAt({"union"}) && !readsMade()) {
            word();
            if (isAt({"all"})) word();
            return "UNION ALL ";
        }
        if (isAt({"union", "except", "intersect", ";"})) return drop({});
        if (isAt({"where", "group", "having", "order", "limit"})) return drop({"union"});
        if (isAt({"on"}))
            return drop({",", "join", "left", "right", "full", "inner", "cross", "natural", "union"});
        if (isAt({"case"})) return choice();
        if (isAtCall({"iif"})) {
            word();
            drop({","});
            word();
            std::string text = "kx_widest(" + upTo({});
            return text += word();
        }
        // There is no other row.
        if (isAtCall({"lag", "lead", "nth_value"})) {
            word();
            std::string text = "first_value" + word();
            text += upTo({","});
            upTo({});
            return text += word();
        }
        if (isAtCall({"avg"})) {
            std::string text = word();
            text += word();
            text += upTo({});
            return text += " + " + kxdbDecimalText(kDbAboveValue) + word();
        }
        if (isAtCall({"max", "min"})) return extreme();
        // A value less itself would be nothing, which has no decimals.
        if (isAtDifference()) return word() + " - ";
        if (isAt({"/"})) {
            const std::string sign = word();
            return sign + "kx_divisor(" + operand() + ") ";
        }
        if (isAtFactor()) return factor();
        if (isBehindCall() && isAtCall({"filter"})) {
            word();
            piece();
            return {};
        }
        if (isBehindCall() && isAt({"over"})) {
            word();
            piece();
            return "OVER () ";
        }
        const bool hasBrackets = isAt({"("});
        std::string text = word();
        if (!hasBrackets) return text;
        text += upTo({});
        return text += word();
    }

    std::string drop(std::initializer_list<std::string_view> ends) {
        word();
        upTo(ends);
        return {};
    }

    // Of several values it is a choice, and of one the most among the rows.
    std::string extreme() {
        std::string call = word();
        call += word();
        std::string values = upTo({","});
        if (isAt({","})) call = "kx_widest(";
        values += upTo({});
        return call + values + word();
    }

    // What stands behind a sign that binds as closely as any between two values.
    std::string operand() {
        std::string text;
        while (isAt({"+", "-", "~"}) || isBeforeRealTable()) text += isBeforeRealTable() ? piece() : word();
        text += piece();
        while (isAt({".", "("}) || (isBehindCall() && isAt({"filter", "over"}))) {
            const bool isName = isAt({"."});
            text += piece();
            if (isName) text += piece();
        }
        return text;
    }

    // Ten times an amount has as many decimals as the amount, though the last is a nought.
    std::string factor() {
        constexpr char kNeverEndsInNought = '7';
        const std::size_t last = words_[at_].size() - 1;
        std::string text = word();
        text[last] = kNeverEndsInNought;
        return text;
    }

    std::string choice() {
        std::string values;
        drop({"when"});
        while (isAt({"when"})) {
            drop({"then"});
            word();
            values += upTo({"when", "else", "end"}) + ", ";
        }
        const bool hasRest = isAt({"else"});
        if (hasRest) word();
        values += hasRest ? upTo({"end"}) : "NULL";
        word();
        return "kx_widest(" + values + ") ";
    }

    std::vector<std::string_view> words_;
    std::vector<std::string> made_;  // tables that only this statement has
    std::size_t at_ = 0;
};

// An empty text stands for no value also among numbers. Ten times an amount could have fewer decimals.
std::pair<int, std::uint32_t> WidthOf(sqlite3_value* value) {
    switch (sqlite3_value_type(value)) {
        case SQLITE_NULL:
            return {0, 0};
        case SQLITE_INTEGER:
            return {2, sqlite3_value_int64(value) % 10 != 0};
        case SQLITE_FLOAT:
            return {3, kxdbDecimalsIn(sqlite3_value_double(value))};
        case SQLITE_TEXT:
            return {sqlite3_value_bytes(value) ? 4 : 1, 0};
        default:
            return {5, 0};
    }
}

void Widest(sqlite3_context* context, int count, sqlite3_value** values) {
    if (count > 0)
        sqlite3_result_value(context, *std::ranges::max_element(values, values + count, {}, WidthOf));
}

// What it divides has no end of decimals, unless both are whole.
void Divisor(sqlite3_context* context, int, sqlite3_value** values) {
    constexpr int kPrime = 97;
    const int type = sqlite3_value_numeric_type(*values);
    if (type == SQLITE_INTEGER)
        sqlite3_result_int(context, kPrime);
    else if (type != SQLITE_NULL)
        sqlite3_result_double(context, kPrime);
}

}  // namespace

std::string kxdbWithoutConditions(std::string_view select) {
    return Writer(select).upTo({});
}

void kxdbAddUnconditional(const KX_DBCONNECTION& connection) {
    constexpr int kAnyArguments = -1;
    constexpr int kKind = SQLITE_UTF8 | SQLITE_DETERMINISTIC;
    sqlite3* const database = kxdbEmbeddedDatabase(connection);
    sqlite3_create_function(database, "kx_widest", kAnyArguments, kKind, nullptr, Widest, nullptr, nullptr);
    sqlite3_create_function(database, "kx_divisor", 1, kKind, nullptr, Divisor, nullptr, nullptr);
}
