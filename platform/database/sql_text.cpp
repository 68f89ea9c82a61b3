#include "sql_text.h"

#include "ascii/ascii.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <span>
#include <utility>

namespace {

bool BeginsRead(std::string_view word) {
    return kxdbIsOneOf(word, {"select", "with"});
}

bool IsName(std::string_view word) {
    return word[0] == '"' || word[0] == '`' || word[0] == '[' ||
           (kxdbIsWordCharacter(word[0]) && !ascii::isDigit(word[0]));
}

// Goes along with the words of a text. The closing bracket is no longer within.
class Brackets {
  public:
    bool hold(std::string_view word) {
        if (word == "(") ++depth_;
        if (word == ")") --depth_;
        return depth_ != 0;
    }

  private:
    int depth_ = 0;
};

// From the first word up to the second one.
std::string_view Between(std::string_view first, std::string_view second) {
    return {first.data(), std::size_t(second.data() - first.data())};
}

}  // namespace

std::size_t kxdbPlaceholderCount(std::string_view sql, KX_DBDIALECT dialect) {
    const auto words = kxdbWords(sql, dialect);
    return std::count(words.begin(), words.end(), "?");
}

std::string kxdbWithoutRows(std::string_view sql, KX_DBDIALECT dialect) {
    return kxdbWithRows(0, sql, dialect);
}

std::string kxdbWithRows(int most, std::string_view sql, KX_DBDIALECT dialect) {
    Brackets brackets;
    const auto changesMeaning = [&](std::string_view word) {
        return !brackets.hold(word) &&
               kxdbIsOneOf(word, {"limit", "offset", "fetch", "for", "into", "lock", "procedure", "insert",
                                  "update", "delete", "merge"});
    };
    auto words = kxdbWords(sql, dialect);
    while (!words.empty() && words.back() == ";") words.pop_back();
    if (words.empty() || !BeginsRead(words.front()) || std::ranges::any_of(words, changesMeaning))
        return std::string(sql);
    const std::string_view last = words.back();
    return std::string(Between(sql, last)) + std::string(last) + "\nLIMIT " + std::to_string(most);
}

// "::" is a cast, and ":2" the end of a slice.
std::vector<std::string_view> kxdbArguments(std::string_view sql, KX_DBDIALECT dialect) {
    std::vector<std::string_view> arguments;
    const char* cast = nullptr;  // the type of one stands there
    for (const std::string_view word : kxdbWords(sql, dialect)) {
        const auto begin = static_cast<std::size_t>(word.data() - sql.data());
        if (word != ":" || word.data() == cast) continue;
        if (sql.substr(begin + 1).starts_with(':')) {
            cast = word.data() + 1;
            continue;
        }
        std::size_t end = begin + 1;
        if (end == sql.size() || !kxdbIsWordCharacter(sql[end])) continue;
        if (ascii::isDigit(sql[end])) continue;
        while (end < sql.size() && (kxdbIsWordCharacter(sql[end]) || sql[end] == '#')) ++end;
        arguments.push_back(sql.substr(begin, end - begin));
    }
    return arguments;
}

std::string kxdbReplaceArguments(std::string_view sql, KX_DBDIALECT dialect,
                                 const std::function<std::string(std::string_view name)>& write) {
    const std::vector<std::string_view> arguments = kxdbArguments(sql, dialect);
    std::string text;
    std::size_t next = 0, copied = 0;
    const auto replace = [&](std::string_view word, const std::string& written) {
        const auto at = static_cast<std::size_t>(word.data() - sql.data());
        text.append(sql.substr(copied, at - copied)) += written;
        copied = at + word.size();
    };
    std::string_view before;
    for (const std::string_view word : kxdbWords(sql, dialect)) {
        // An operator has something before it; a value of a call stands there already.
        const bool isOperator = dialect.kind == KX_DBDIALECT::POSTGRES && (word == "?" || word == "??") &&
                                before != "(" && before != "," && before != ">";
        before = word;
        if (next < arguments.size() && word.data() == arguments[next].data()) {
            const std::string_view argument = arguments[next++];
            const std::string_view rest =
                sql.substr(std::size_t(argument.data() - sql.data()) + argument.size());
            replace(argument, write(argument.substr(1)) + (rest.starts_with('?') ? " " : ""));
        } else if (isOperator) {
            replace(word, std::string(2 * word.size(), '?'));
        }
    }
    return text.append(sql.substr(copied));
}

bool kxdbIsSelectOption(std::string_view word, KX_DBDIALECT dialect) {
    return kxdbIsOneOf(word, {"distinct", "all"}) ||
           (dialect.kind == KX_DBDIALECT::MYSQL &&
            kxdbIsOneOf(
                word, {"distinctrow", "high_priority", "straight_join", "sql_small_result", "sql_big_result",
                       "sql_buffer_result", "sql_cache", "sql_no_cache", "sql_calc_found_rows"}));
}

std::optional<KX_DBSELECT> kxdbSplitSelect(std::string_view sql, KX_DBDIALECT dialect) {
    auto words = kxdbWords(sql, dialect);
    words.push_back(sql.substr(sql.size()));
    KX_DBSELECT select;
    std::string_view begin;  // of the item or the tables that are being read
    bool inTables = false;
    Brackets brackets;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (brackets.hold(word) && !word.empty()) continue;
        if (!begin.data()) {
            if (!kxdbIsSameWord(word, "select")) continue;
            select.with = Between(sql, word);
            while (kxdbIsSelectOption(words[i + 1], dialect)) ++i;
            begin = words[i + 1];
            continue;
        }
        const bool last = word.empty() || kxdbIsOneOf(word, {"where", "group", "having", "window", "order",
                                                             "limit", "union", "except", "intersect", ";"});
        const bool from = !inTables && kxdbIsSameWord(word, "from");
        if (inTables && last) select.from = Between(begin, word);
        if (!inTables && (last || from || word == ",")) select.items.push_back(Between(begin, word));
        if (last) return select;
        if (from) inTables = true;
        if (from || (!inTables && word == ",")) begin = words[i + 1];
    }
    return std::nullopt;
}

std::vector<std::string> kxdbUnitedWith(std::string_view sql, KX_DBDIALECT dialect) {
    const std::string tables(kxdbSplitSelect(sql, dialect).value_or(KX_DBSELECT{}).with);
    auto words = kxdbWords(sql, dialect);
    words.push_back(sql.substr(sql.size()));
    std::vector<std::string> selects;
    std::string_view begin;
    Brackets brackets;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (brackets.hold(word) && !word.empty()) continue;
        const bool ends =
            word.empty() || kxdbIsOneOf(word, {"union", "except", "intersect", "order", "limit", ";"});
        if (begin.data() && ends)
            selects.push_back(tables + std::string(Between(std::exchange(begin, {}), word)));
        if (kxdbIsSameWord(word, "union")) begin = words[i + (kxdbIsSameWord(words[i + 1], "all") ? 2 : 1)];
    }
    return selects;
}

namespace {

bool IsStar(std::string_view item) {
    const auto words = kxdbWords(item);
    return !words.empty() && words.back() == "*";
}

}  // namespace

bool kxdbHasStar(std::string_view select, KX_DBDIALECT dialect) {
    return std::ranges::any_of(kxdbSplitSelect(select, dialect).value_or(KX_DBSELECT{}).items, IsStar);
}

std::vector<std::string_view> kxdbItemsOfColumns(const std::vector<std::string_view>& items,
                                                 std::size_t columns) {
    std::vector<std::string_view> found(columns);
    for (std::size_t i = 0; i < std::min(items.size(), columns) && !IsStar(items[i]); ++i)
        found[i] = items[i];
    for (std::size_t i = 1; i <= std::min(items.size(), columns) && !IsStar(items[items.size() - i]); ++i)
        found[columns - i] = items[items.size() - i];
    return found;
}

std::vector<std::string_view> kxdbInnerReads(std::string_view tables, KX_DBDIALECT dialect) {
    std::vector<std::string_view> reads;
    std::string_view before;
    std::string_view begin;
    int depth = 0;  // since the read began
    for (const std::string_view word : kxdbWords(tables, dialect)) {
        if (!begin.data() && before == "(" && BeginsRead(word)) {
            begin = word;
            depth = 1;
        }
        if (begin.data() && word == "(") ++depth;
        if (begin.data() && word == ")" && --depth == 0)
            reads.push_back(Between(std::exchange(begin, {}), word));
        before = word;
    }
    return reads;
}

bool kxdbIsTotal(std::string_view expression, KX_DBDIALECT dialect) {
    const auto words = kxdbWords(expression, dialect);
    // What a read in brackets counts, it counts for each row anew.
    const auto reads = kxdbInnerReads(expression, dialect);
    const auto isRead = [&](std::string_view word) {
        return std::ranges::any_of(reads, [&](std::string_view read) {
            return word.data() >= read.data() && word.data() < read.data() + read.size();
        });
    };
    for (std::size_t i = 0; i + 1 < words.size(); ++i) {
        if (isRead(words[i])) continue;
        const bool isExtreme = kxdbIsOneOf(words[i], {"MIN", "MAX"});
        if (words[i + 1] != "(" || !(isExtreme || kxdbIsOneOf(words[i], {"COUNT", "SUM", "AVG"}))) continue;
        std::size_t end = i + 2;
        bool hasTwo = false;
        for (int depth = 1; end < words.size(); ++end) {
            depth += words[end] == "(" ? 1 : words[end] == ")" ? -1 : 0;
            if (!depth) break;
            hasTwo |= depth == 1 && words[end] == ",";
        }
        const bool keepsRows = end + 1 < words.size() && kxdbIsSameWord(words[end + 1], "OVER");
        if (!keepsRows && !(isExtreme && hasTwo)) return true;
    }
    return false;
}

std::uint32_t kxdbRoundedTo(std::string_view expression, KX_DBDIALECT dialect) {
    const auto words = kxdbWords(expression, dialect);
    std::span<const std::string_view> call(words);
    const auto isCallOf = [&](std::initializer_list<std::string_view> functions) {
        if (call.size() < 3 || !kxdbIsOneOf(call[0], functions) || call[1] != "(") return false;
        Brackets brackets;
        const auto closes = [&](std::string_view word) { return !brackets.hold(word); };
        return std::ranges::find_if(call.subspan(1), closes) == call.end() - 1;
    };
    while (isCallOf({"sum", "min", "max"})) call = call.subspan(2, call.size() - 3);
    const auto fromEnd = [&](std::size_t place) { return call[call.size() - place]; };
    std::string decimals;
    if (isCallOf({"round"}) && fromEnd(3) == ",") decimals = fromEnd(2);
    // "cast(x AS decimal(8, 2))"
    if (isCallOf({"cast"}) && call.size() > 10 && kxdbIsSameWord(fromEnd(8), "as") && fromEnd(4) == ",")
        decimals = fromEnd(3);
    return std::uint32_t(std::strtoul(decimals.c_str(), nullptr, 10));
}

std::string_view kxdbReadOfView(std::string_view definition, KX_DBDIALECT dialect) {
    const auto words = kxdbWords(definition, dialect);
    const auto read = std::find_if(words.begin(), words.end(), BeginsRead);
    return read == words.end() ? std::string_view() : definition.substr(read->data() - definition.data());
}

// ---- Restricting a SELECT

namespace {

using Words = std::vector<std::string_view>;

// What a SELECT says about the order of its rows.
struct Ordered {
    std::string_view rows;  // all that comes before
    KX_DBDIALECT dialect;
    Words terms{};
    std::string_view limit{};  // what comes behind
    bool merges = false;       // equal rows: only columns of the result can order the others
};

Ordered OrderOf(std::string_view sql, KX_DBDIALECT dialect) {
    Words words = kxdbWords(sql, dialect);
    words.push_back(sql.substr(sql.size()));
    Ordered ordered{.rows = sql, .dialect = dialect};
    std::string_view begin;  // of the term that is being read
    Brackets brackets;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (brackets.hold(word) && !word.empty()) continue;
        if (!begin.data()) {
            ordered.merges |= kxdbIsOneOf(word, {"distinct", "union", "except", "intersect"});
            if (!kxdbIsSameWord(word, "order") || !kxdbIsSameWord(words[i + 1], "by")) continue;
            ordered.rows = Between(sql, word);
            begin = words[i + 2];
            continue;
        }
        const bool last = word.empty() || kxdbIsOneOf(word, {"limit", "offset", "fetch", "for"});
        if (last || word == ",") ordered.terms.push_back(Between(begin, word));
        if (last) {
            ordered.limit = Between(word, words.back());
            break;
        }
        if (word == ",") begin = words[i + 1];
    }
    return ordered;
}

// Without a comment behind the last one.
std::string_view TextOf(std::span<const std::string_view> words) {
    if (words.empty()) return {};
    return Between(words.front(), words.back().substr(words.back().size()));
}

std::string_view WithoutQuotes(std::string_view name) {
    const bool isQuoted = name.size() > 1 && (name[0] == '"' || name[0] == '`' || name[0] == '[');
    return isQuoted ? name.substr(1, name.size() - 2) : name;
}

// "expression", "expression name" and "expression AS name"
bool Makes(std::string_view item, std::span<const std::string_view> expression, KX_DBDIALECT dialect) {
    const Words words = kxdbWords(item, dialect);
    if (words.size() < expression.size() ||
        !std::ranges::equal(expression, std::span(words).first(expression.size()), kxdbIsSameWord))
        return false;
    const auto rest = std::span(words).subspan(expression.size());
    return rest.empty() ||
           (IsName(rest.back()) && (rest.size() == 1 || (rest.size() == 2 && kxdbIsSameWord(rest[0], "as"))));
}

// The column of the result that an expression of the order stands for, from 1; 0: none.
std::size_t OrderingColumn(std::span<const std::string_view> expression, const Ordered& ordered,
                           const Words& items, const std::vector<KX_DBCOLUMN>& columns) {
    if (expression.size() == 1 && ascii::isDigit(expression[0][0]))
        return std::strtoul(std::string(expression[0]).c_str(), nullptr, 10);
    const bool isColumnName =
        expression.size() == 1 || (ordered.merges && expression[expression.size() - 2] == ".");
    const auto named = std::ranges::find_if(columns, [&](const KX_DBCOLUMN& column) {
        return isColumnName && kxdbIsSameWord(column.name, WithoutQuotes(expression.back()));
    });
    if (named != columns.end()) return std::size_t(named - columns.begin()) + 1;
    // A star would stand for several columns.
    const auto made = std::ranges::find_if(
        items, [&](std::string_view item) { return Makes(item, expression, ordered.dialect); });
    return made != items.end() && items.size() == columns.size() ? std::size_t(made - items.begin()) + 1 : 0;
}

// Only the order itself may use the names that the result gets.
bool UsesNewName(std::span<const std::string_view> expression, const Words& items, KX_DBDIALECT dialect) {
    return std::ranges::any_of(items, [&](std::string_view item) {
        const Words words = kxdbWords(item, dialect);
        // "(a) name" and "a name", but not "a + b"
        const char before = words.size() > 1 ? words[words.size() - 2].back() : ',';
        const bool isNamed =
            IsName(words.back()) &&
            (kxdbIsWordCharacter(before) || std::string_view(")\"'`").find(before) != std::string_view::npos);
        return isNamed && std::ranges::any_of(expression, [&](std::string_view word) {
                   return kxdbIsSameWord(WithoutQuotes(word), WithoutQuotes(words.back()));
               });
    });
}

// The order as others can state it who select from the result. What isn't among its columns is added to them.
struct OuterOrder {
    std::string added{}, text{};
    std::size_t columns = 0;  // with those that were added
    bool isKnown = true;
};

OuterOrder OuterOrderOf(const Ordered& ordered, const Words& items, const std::vector<KX_DBCOLUMN>& columns) {
    const OuterOrder unknown{.columns = columns.size(), .isKnown = false};
    OuterOrder outer{.columns = columns.size()};
    for (const std::string_view term : ordered.terms) {
        const Words words = kxdbWords(term, ordered.dialect);
        const auto behindBrackets = std::find(words.rbegin(), words.rend(), ")").base();
        const auto direction = std::find_if(behindBrackets, words.end(), [](std::string_view word) {
            return kxdbIsOneOf(word, {"asc", "desc", "collate", "nulls"});
        });
        const std::span<const std::string_view> expression(words.begin(), direction);
        if (expression.empty() || std::ranges::find(words, "?") != words.end()) return unknown;
        std::size_t place = OrderingColumn(expression, ordered, items, columns);
        if (!place) {
            if (ordered.merges || items.empty() || UsesNewName(expression, items, ordered.dialect))
                return unknown;
            outer.added += ", " + std::string(TextOf(expression));
            place = ++outer.columns;
        }
        outer.text += (outer.text.empty() ? " ORDER BY c" : ", c") + std::to_string(place);
        if (direction != words.end()) outer.text += ' ' + std::string(TextOf({direction, words.end()}));
    }
    return outer;
}

std::vector<std::size_t> PlacesTo(std::size_t last) {
    std::vector<std::size_t> places(last);
    std::iota(places.begin(), places.end(), 1);
    return places;
}

std::string ColumnNames(const std::vector<std::size_t>& places) {
    std::string names;
    for (const std::size_t place : places) names += (names.empty() ? "c" : ", c") + std::to_string(place);
    return names;
}

}  // namespace

// An order within counts for nothing, and not every database takes one there.
std::string kxdbRestrict(std::string_view select, const std::vector<KX_DBCOLUMN>& columns,
                         std::string_view condition, KX_DBDIALECT dialect, std::vector<std::size_t> places) {
    if (places.empty()) places = PlacesTo(columns.size());
    const KX_DBSELECT parts = kxdbSplitSelect(select, dialect).value_or(KX_DBSELECT{});
    const Ordered ordered = OrderOf(select, dialect);
    const OuterOrder outer = OuterOrderOf(ordered, parts.items, columns);
    const bool isLimited =
        !ordered.limit.empty() ||
        (!parts.items.empty() && kxdbIsSameWord(kxdbWords(parts.items.front(), dialect).front(), "top"));
    std::string rows(outer.isKnown && !isLimited ? ordered.rows : select);
    if (!outer.added.empty()) {
        const std::string_view last = parts.items.back();
        rows.insert(std::size_t(last.data() + last.size() - select.data()), outer.added + ' ');
    }
    // Not every database knows a table within a table.
    const bool hasTables = kxdbIsSameWord(kxdbWords(select, dialect).front(), "with") && !parts.with.empty();
    const std::string tables = hasTables ? std::string(parts.with) + ", " : "WITH ";
    if (hasTables) rows.erase(0, parts.with.size());
    return tables + "kx_found (" + ColumnNames(PlacesTo(outer.columns)) + ") AS (\n" + rows + "\n) SELECT " +
           ColumnNames(places) + " FROM kx_found WHERE " + std::string(condition) + outer.text;
}
