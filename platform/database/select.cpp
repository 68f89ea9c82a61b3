#include "database/select.h"

#include <algorithm>
#include <cctype>
#include <span>
#include <utility>

#include "ascii/capitals.h"
#include "database/sql_text.h"

namespace {

constexpr std::string_view kSigns = "+-*/<>=~!@#%^&|";

bool IsSign(char c) {
    return kSigns.find(c) != std::string_view::npos;
}

// As databases read them: "<=" is one word, "=-" are two.
std::vector<std::string_view> WordsOf(std::string_view sql, KX_DBDIALECT dialect) {
    std::vector<std::string_view> words;
    for (const std::string_view word : kxdbWords(sql, dialect)) {
        std::string_view* const before = words.empty() ? nullptr : &words.back();
        if (before && IsSign(word[0]) && IsSign(before->back()) && before->end() == word.begin())
            *before = {before->data(), before->size() + word.size()};
        else
            words.push_back(word);
    }
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (word.size() < 2 || !IsSign(word[0]) || std::string_view("+-*").find(word.back()) == word.npos)
            continue;
        words[i].remove_suffix(1);
        words.insert(words.begin() + static_cast<std::ptrdiff_t>(i) + 1, word.substr(word.size() - 1));
        --i;
    }
    return words;
}

bool IsQuotedName(std::string_view word) {
    return word.size() > 1 && (word[0] == '"' || word[0] == '`' || word[0] == '[');
}

bool IsName(std::string_view word) {
    const char c = word.empty() ? ' ' : word[0];
    return IsQuotedName(word) || std::isalpha(static_cast<unsigned char>(c)) || c == '_' || (c & 0x80);
}

// No database takes these for a name behind an expression or a table.
bool IsKeyword(std::string_view word) {
    return kxdbIsOneOf(
        word, {"all",     "and",         "as",       "asc",    "between", "by",           "case",  "cross",
               "collate", "desc",        "end",      "except", "exists",  "fetch",        "for",   "from",
               "full",    "group",       "having",   "in",     "inner",   "intersect",    "into",  "is",
               "isnull",  "join",        "left",     "like",   "limit",   "natural",      "not",   "notnull",
               "null",    "offset",      "on",       "or",     "order",   "outer",        "over",  "right",
               "select",  "tablesample", "then",     "union",  "using",   "when",         "where", "window",
               "with",    "distinct",    "interval", "else",   "top",     "straight_join"});
}

// ---- Reading ----

using Words = std::span<const std::string_view>;

// What the words cover, with everything between them.
std::string TextOf(Words words) {
    if (words.empty()) return {};
    const char* const end = words.back().data() + words.back().size();
    return {words.front().data(), end};
}

// Goes along with the words; those in brackets and from CASE to END belong to one expression.
class Nesting {
  public:
    bool isInside(std::string_view word) {
        const bool wasInside = depth_ > 0;
        const bool isColumn = std::exchange(before_, word) == ".";  // "t.end"
        if (!isColumn && kxdbIsOneOf(word, {"(", "[", "case"})) ++depth_;
        if (!isColumn && kxdbIsOneOf(word, {")", "]", "end"})) --depth_;
        return wasInside || depth_ > 0;
    }

  private:
    int depth_ = 0;
    std::string_view before_;
};

// The places of the words that stand in no brackets and for which the condition holds.
template <class Condition>
std::vector<std::size_t> PlacesOf(Words words, const Condition& condition) {
    std::vector<std::size_t> places;
    Nesting nesting;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const bool isPartOfName = i > 0 && words[i - 1] == ".";
        if (!nesting.isInside(words[i]) && !isPartOfName && condition(words[i])) places.push_back(i);
    }
    return places;
}

// Also empty parts: what they leave out is missed later.
std::vector<Words> SplitAt(Words words, const std::vector<std::size_t>& places) {
    std::vector<Words> parts;
    std::size_t begin = 0;
    for (const std::size_t place : places) {
        parts.push_back(words.subspan(begin, place - begin));
        begin = place + 1;
    }
    parts.push_back(words.subspan(begin));
    return parts;
}
std::vector<Words> SplitList(Words words) {
    return SplitAt(words, PlacesOf(words, [](std::string_view word) { return word == ","; }));
}

// "name" or "owner.name": how many words that takes at the beginning.
std::size_t NameLength(Words words) {
    std::size_t length = 0;
    while (length < words.size() && IsName(words[length]) && (length > 0 || !IsKeyword(words[length]))) {
        ++length;
        if (length == words.size() || words[length] != ".") return length;
        ++length;
    }
    return 0;
}

KX_SELECT::Column ReadColumn(Words words) {
    if (words.size() < 2 || !IsName(words.back()) || IsKeyword(words.back())) return {TextOf(words)};
    const Words before = words.first(words.size() - 1);
    if (kxdbIsSameWord(before.back(), "as"))
        return {TextOf(before.first(before.size() - 1)), std::string(words.back())};
    // Behind anything else it can be part of the expression.
    const bool isWhole = kxdbIsOneOf(before.back(), {")", "end"}) || NameLength(before) == before.size();
    return isWhole ? KX_SELECT::Column{TextOf(before), std::string(words.back())}
                   : KX_SELECT::Column{TextOf(words)};
}

KX_CONDITION ReadCondition(Words words) {
    const auto places = PlacesOf(words, [](std::string_view word) {
        return kxdbIsOneOf(word,
                           {"=", "<>", "!=", "<", "<=", ">", ">=", "is", "like", "ilike", "in", "between"});
    });
    const bool isNegated = !words.empty() && kxdbIsOneOf(words.front(), {"not", "exists"});
    if (places.empty() || isNegated) return {TextOf(words)};
    std::size_t begin = places.front();
    if (begin > 0 && kxdbIsSameWord(words[begin - 1], "not")) --begin;
    const std::size_t end = places.front() + 1;
    if (begin == 0 || end == words.size()) return {TextOf(words)};
    KX_CONDITION condition{TextOf(words.first(begin)), TextOf(words.subspan(begin, end - begin)),
                           TextOf(words.subspan(end))};
    if (kxdbIsSameWord(condition.comparison, "is") && kxdbIsOneOf(words.back(), {"null"})) {
        condition.comparison += ' ' + std::exchange(condition.right, {});
    }
    std::ranges::transform(condition.comparison, condition.comparison.begin(), ascii::toUpper);
    return condition;
}

KX_CONDITIONS ReadConditions(Words words) {
    KX_CONDITIONS conditions;
    if (words.empty()) return conditions;
    bool isBetween = false;  // whose AND is its own
    const auto places = PlacesOf(words, [&](std::string_view word) {
        if (kxdbIsSameWord(word, "between")) isBetween = true;
        if (!kxdbIsOneOf(word, {"and", "or"})) return false;
        return !std::exchange(isBetween, false);
    });
    for (const Words part : SplitAt(words, places)) {
        conditions.push_back(ReadCondition(part));
        const bool isFirst = part.data() == words.data();
        conditions.back().isOr = !isFirst && kxdbIsSameWord(*(part.data() - 1), "or");
    }
    return conditions;
}

// How a table follows: the words of "," or "LEFT OUTER JOIN", and what they mean.
std::size_t ReadJoin(Words words, KX_SELECT::Table& table) {
    if (words.front() == ",") return 1;
    constexpr std::pair<std::string_view, KX_KEEPS> kSides[] = {
        {"left", KX_KEEPS::BEFORE}, {"right", KX_KEEPS::OWN}, {"full", KX_KEEPS::BOTH}};
    std::size_t length = kxdbIsOneOf(words.front(), {"inner", "cross"}) ? 1 : 0;
    for (const auto& [side, keeps] : kSides)
        if (kxdbIsSameWord(words.front(), side)) {
            table.keeps = keeps;
            length = words.size() > 1 && kxdbIsSameWord(words[1], "outer") ? 2 : 1;
        }
    table.isJoined = length < words.size() && kxdbIsSameWord(words[length], "join");
    return table.isJoined ? length + 1 : 0;
}

// "name AS alias" at the beginning, which then is left out.
bool ReadNames(Words& words, KX_SELECT::Table& table) {
    const std::size_t length = NameLength(words);
    if (!length) return false;
    table.name = TextOf(words.first(length));
    words = words.subspan(length);
    if (!words.empty() && kxdbIsSameWord(words.front(), "as")) words = words.subspan(1);
    if (!words.empty() && IsName(words.front()) && !IsKeyword(words.front())) {
        table.alias = words.front();
        words = words.subspan(1);
    }
    return true;
}

bool ReadTables(Words words, std::vector<KX_SELECT::Table>& tables) {
    while (!words.empty()) {
        KX_SELECT::Table table;
        if (!tables.empty()) {
            const std::size_t length = ReadJoin(words, table);
            if (!length) return false;
            words = words.subspan(length);
        }
        if (!ReadNames(words, table)) return false;
        if (table.isJoined && !words.empty() && kxdbIsSameWord(words.front(), "on")) {
            const auto next = PlacesOf(words, [](std::string_view word) {
                return word == "," || kxdbIsOneOf(word, {"inner", "cross", "left", "right", "full", "join"});
            });
            const std::size_t end = next.empty() ? words.size() : next.front();
            const Words on = words.subspan(1, end - 1);
            const auto isJoinsOwn = [](std::string_view word) { return kxdbIsOneOf(word, {"on", "using"}); };
            if (on.empty() || !PlacesOf(on, isJoinsOwn).empty()) return false;
            table.on = ReadConditions(on);
            words = words.subspan(end);
        }
        tables.push_back(std::move(table));
    }
    // A comma binds less than a join: beside one that keeps its own rows the others can't be joined in a row.
    const auto isBehindComma = [](const KX_SELECT::Table& table) { return !table.isJoined; };
    const auto keepsOwn = [](const KX_SELECT::Table& table) { return table.keeps > KX_KEEPS::BEFORE; };
    return std::ranges::count_if(tables, isBehindComma) == 1 || std::ranges::none_of(tables, keepsOwn);
}

KX_SELECT::Order ReadOrder(Words words) {
    const bool isDescending = !words.empty() && kxdbIsSameWord(words.back(), "desc");
    const bool isDirected = isDescending || (!words.empty() && kxdbIsSameWord(words.back(), "asc"));
    return {TextOf(words.first(words.size() - (isDirected ? 1 : 0))), isDescending};
}

enum Clause { kSelect, kFrom, kWhere, kGroup, kHaving, kOrder, kLimit, kClauses };

Clause ClauseOf(std::string_view word) {
    constexpr std::pair<std::string_view, Clause> kClauses[] = {
        {"from", kFrom},   {"where", kWhere},  {"group", kGroup}, {"having", kHaving}, {"order", kOrder},
        {"limit", kLimit}, {"offset", kLimit}, {"fetch", kLimit}, {"for", kLimit}};
    const auto found = std::ranges::find_if(
        kClauses, [&](const auto& clause) { return kxdbIsSameWord(word, clause.first); });
    return found == std::end(kClauses) ? kSelect : found->second;
}

// The words of each clause without its keywords. False: they don't follow each other as in a plain SELECT.
bool FindClauses(Words words, Words (&clauses)[kClauses]) {
    if (words.empty() || !kxdbIsSameWord(words.front(), "select")) return false;
    const auto places = PlacesOf(words, [](std::string_view word) { return ClauseOf(word) != kSelect; });
    Clause clause = kSelect;
    std::size_t begin = 1;
    for (const std::size_t place : places) {
        const Clause next = ClauseOf(words[place]);
        if (clause == kLimit && next == kLimit) continue;
        if (next <= clause) return false;
        clauses[clause] = words.subspan(begin, place - begin);
        const bool hasBy = next == kGroup || next == kOrder;
        if (hasBy && (place + 1 == words.size() || !kxdbIsSameWord(words[place + 1], "by"))) return false;
        clause = next;
        begin = next == kLimit ? place : place + (hasBy ? 2 : 1);
    }
    clauses[clause] = words.subspan(begin);
    return !clauses[kSelect].empty() && !clauses[kFrom].empty();
}

bool IsComplete(const KX_SELECT& select) {
    const auto isEmpty = [](const auto& part) {
        if constexpr (requires { part.left; })
            return part.left.empty();
        else if constexpr (requires { part.expression; })
            return part.expression.empty();
        else
            return part.empty();
    };
    const auto has = [&](const auto& parts) { return std::ranges::none_of(parts, isEmpty); };
    return has(select.columns) && has(select.where) && has(select.group) && has(select.having) &&
           has(select.order) &&
           std::ranges::all_of(select.tables, [&](const KX_SELECT::Table& table) { return has(table.on); });
}

// Every bracket and every quote is closed.
bool IsClosed(std::string_view sql, Words words, KX_DBDIALECT dialect) {
    Nesting nesting;
    for (const std::string_view word : words) nesting.isInside(word);
    return !nesting.isInside(";") &&
           kxdbWords(std::string(sql) + ';', dialect).size() == kxdbWords(sql, dialect).size() + 1;
}

// Of both the same, but for words that may be left out.
bool IsSameStatement(Words left, std::string_view right, KX_DBDIALECT dialect) {
    const auto counts = [](std::string_view word) {
        return !kxdbIsOneOf(word, {"as", "asc", "inner", "outer", "cross"});
    };
    const std::vector<std::string_view> written = WordsOf(right, dialect);
    std::vector<std::string_view> one, other;
    std::ranges::copy_if(left, std::back_inserter(one), counts);
    std::ranges::copy_if(written, std::back_inserter(other), counts);
    return std::ranges::equal(one, other, [](std::string_view a, std::string_view b) {
        const bool isQuoted = a[0] == '\'' || IsQuotedName(a);
        return isQuoted ? a == b : kxdbIsSameWord(a, b);
    });
}

bool HasComment(std::string_view sql, KX_DBDIALECT dialect) {
    std::size_t end = 0;
    auto words = kxdbWords(sql, dialect);
    words.push_back(sql.substr(sql.size()));
    return std::ranges::any_of(words, [&](std::string_view word) {
        const auto begin = static_cast<std::size_t>(word.data() - sql.data());
        const std::string_view gap = sql.substr(end, begin - end);
        end = begin + word.size();
        return gap.find_first_not_of(" \t\r\n\f\v") != std::string_view::npos;
    });
}

}  // namespace

KX_CONDITIONS kxdbReadConditions(std::string_view conditions, KX_DBDIALECT dialect) {
    return ReadConditions(WordsOf(conditions, dialect));
}

std::optional<KX_SELECT> kxdbReadSelect(std::string_view sql, KX_DBDIALECT dialect) {
    std::vector<std::string_view> words = WordsOf(sql, dialect);
    while (!words.empty() && words.back() == ";") words.pop_back();
    Words clauses[kClauses];
    if (HasComment(sql, dialect) || !IsClosed(sql, words, dialect) || !FindClauses(words, clauses))
        return std::nullopt;
    const auto isOther = [](std::string_view word) {
        return word == ";" || kxdbIsOneOf(word, {"union", "except", "intersect", "minus", "into", "window"});
    };
    if (!PlacesOf(words, isOther).empty()) return std::nullopt;

    KX_SELECT select;
    Words& items = clauses[kSelect];
    select.isDistinct = kxdbIsSameWord(items.front(), "distinct");
    if (select.isDistinct) items = items.subspan(1);
    const bool isSpecial = !items.empty() && (kxdbIsOneOf(items.front(), {"top", "on"}) ||
                                              kxdbIsSelectOption(items.front(), dialect));
    if (isSpecial || !ReadTables(clauses[kFrom], select.tables)) return std::nullopt;
    for (const Words item : SplitList(items)) select.columns.push_back(ReadColumn(item));
    select.where = ReadConditions(clauses[kWhere]);
    if (!clauses[kGroup].empty())
        for (const Words item : SplitList(clauses[kGroup])) select.group.push_back(TextOf(item));
    select.having = ReadConditions(clauses[kHaving]);
    if (!clauses[kOrder].empty())
        for (const Words item : SplitList(clauses[kOrder])) select.order.push_back(ReadOrder(item));
    select.limit = TextOf(clauses[kLimit]);
    const bool isWhole = IsComplete(select) && IsSameStatement(words, kxdbWriteSelect(select), dialect);
    return isWhole ? std::optional(select) : std::nullopt;
}

std::vector<KX_SELECT::Table> kxdbTablesIn(std::string_view from, KX_DBDIALECT dialect) {
    const std::vector<std::string_view> words = WordsOf(from, dialect);
    std::vector<KX_SELECT::Table> tables;
    bool isBehindJoin = true;
    for (Words rest = words; !rest.empty();) {
        KX_SELECT::Table table;
        if (isBehindJoin && ReadNames(rest, table)) {
            tables.push_back(std::move(table));
            isBehindJoin = false;
            continue;
        }
        isBehindJoin = kxdbIsOneOf(rest.front(), {",", "(", "from", "join", "straight_join"});
        rest = rest.subspan(1);
    }
    return tables;
}

std::vector<KX_SELECT::Table> kxdbNamedReadsIn(std::string_view sql, KX_DBDIALECT dialect) {
    const std::vector<std::string_view> words = WordsOf(sql, dialect);
    const auto nameAt = [&](std::size_t place) {
        return place < words.size() && IsName(words[place]) && !IsKeyword(words[place]) ? words[place] : "";
    };
    std::vector<KX_SELECT::Table> reads;
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (words[i] == "(") open.push_back(i);
        if (words[i] != ")" || open.empty()) continue;
        const std::size_t begin = open.back();
        open.pop_back();
        if (!kxdbIsOneOf(words[begin + 1], {"select", "with"})) continue;
        const bool isNamedBefore = begin > 1 && kxdbIsSameWord(words[begin - 1], "as");
        const bool hasAs = i + 1 < words.size() && kxdbIsSameWord(words[i + 1], "as");
        const std::string_view alias = isNamedBefore ? nameAt(begin - 2) : nameAt(i + (hasAs ? 2 : 1));
        if (alias.empty()) continue;
        const std::string inner = TextOf(Words(words).subspan(begin + 1, i - begin - 1));
        const auto select = kxdbSplitSelect(inner, dialect);
        const auto tables = kxdbTablesIn(select ? select->from : "", dialect);
        reads.push_back({tables.size() == 1 ? tables[0].name : "", std::string(alias)});
    }
    return reads;
}

KX_SELECT::Column kxdbReadColumn(std::string_view item, KX_DBDIALECT dialect) {
    return ReadColumn(WordsOf(item, dialect));
}

std::optional<KX_COLUMNNAME> kxdbReadColumnName(std::string_view expression, KX_DBDIALECT dialect) {
    const auto words = WordsOf(expression, dialect);
    const bool isText = !words.empty() && words[0][0] == '"' && dialect.hasTwoQuotes;
    if (words.empty() || isText || NameLength(words) != words.size()) return std::nullopt;
    const std::string table = words.size() > 2 ? kxdbNameIn(words[words.size() - 3], dialect) : "";
    return KX_COLUMNNAME{table, kxdbNameIn(words.back(), dialect)};
}

std::string_view KX_SELECT::Table::shownName() const {
    // Names may stand in brackets, too.
    return alias.empty() ? kxdbWords(name, {KX_DBDIALECT::SQLITE}).back() : std::string_view(alias);
}

// ---- Writing ----

namespace {

template <class Part, class Text>
void Append(std::string& sql, std::string_view begin, const std::vector<Part>& parts, const Text& text) {
    for (const Part& part : parts) {
        sql += &part == parts.data() ? begin : std::string_view(", ");
        sql += text(part);
    }
}

void Append(std::string& sql, std::string_view begin, std::string_view next,
            const KX_CONDITIONS& conditions) {
    for (const KX_CONDITION& condition : conditions) {
        const bool isFirst = &condition == conditions.data();
        sql += isFirst ? std::string(begin) : std::string(next) + (condition.isOr ? "OR " : "AND ");
        sql += kxdbConditionText(condition);
    }
}

std::string TableText(const KX_SELECT::Table& table) {
    constexpr std::string_view kJoins[] = {"JOIN ", "LEFT JOIN ", "RIGHT JOIN ", "FULL JOIN "};
    const bool isCross = table.isJoined && table.on.empty() && table.keeps == KX_KEEPS::NONE;
    std::string sql = !table.isJoined ? ", "
                      : isCross       ? "\n  CROSS JOIN "
                                      : "\n  " + std::string(kJoins[static_cast<int>(table.keeps)]);
    sql += table.name;
    if (!table.alias.empty()) sql += ' ' + table.alias;
    Append(sql, " ON ", " ", table.on);
    return sql;
}

}  // namespace

std::string kxdbConditionText(const KX_CONDITION& condition) {
    std::string text = condition.left;
    for (const std::string* part : {&condition.comparison, &condition.right})
        if (!part->empty()) text += ' ' + *part;
    return text;
}

std::string kxdbWriteSelect(const KX_SELECT& select) {
    std::string sql = select.isDistinct ? "SELECT DISTINCT " : "SELECT ";
    Append(sql, "", select.columns, [](const KX_SELECT::Column& column) {
        return column.alias.empty() ? column.expression : column.expression + " AS " + column.alias;
    });
    std::string tables;
    for (const KX_SELECT::Table& table : select.tables) tables += TableText(table);
    if (!tables.empty()) sql += "\nFROM " + tables.substr(2);
    Append(sql, "\nWHERE ", "\n  ", select.where);
    Append(sql, "\nGROUP BY ", select.group, [](const std::string& item) { return item; });
    Append(sql, "\nHAVING ", "\n  ", select.having);
    Append(sql, "\nORDER BY ", select.order, [](const KX_SELECT::Order& order) {
        return order.isDescending ? order.expression + " DESC" : order.expression;
    });
    if (!select.limit.empty()) sql += '\n' + select.limit;
    return sql;
}

// ---- Joining ----

namespace {

// The number of the last table that the condition takes a column from, when it compares those of two.
std::size_t LaterTable(const KX_SELECT& select, const KX_CONDITION& condition, KX_DBDIALECT dialect) {
    const auto place = [&](const std::string& expression) {
        const auto name = kxdbReadColumnName(expression, dialect);
        if (!name || name->table.empty()) return select.tables.size();
        const auto found = std::ranges::find_if(select.tables, [&](const KX_SELECT::Table& table) {
            return kxdbIsSameWord(kxdbNameIn(table.shownName(), dialect), name->table);
        });
        return static_cast<std::size_t>(found - select.tables.begin());
    };
    const std::size_t left = place(condition.left), right = place(condition.right);
    return left == right ? select.tables.size() : std::max(left, right);
}

}  // namespace

void kxdbJoinTables(KX_SELECT& select, KX_DBDIALECT dialect) {
    const auto isBehindComma = [](const KX_SELECT::Table& table) { return !table.isJoined; };
    if (select.tables.empty() ||
        std::ranges::none_of(select.tables.begin() + 1, select.tables.end(), isBehindComma))
        return;
    const bool isEither = std::ranges::any_of(select.where, &KX_CONDITION::isOr);
    KX_CONDITIONS left;
    for (KX_CONDITION& condition : select.where) {
        const std::size_t place = isEither ? select.tables.size() : LaterTable(select, condition, dialect);
        const bool moves = place < select.tables.size() && !select.tables[place].isJoined;
        (moves ? select.tables[place].on : left).push_back(std::move(condition));
    }
    select.where = std::move(left);
    for (KX_SELECT::Table& table : select.tables) table.isJoined = &table != select.tables.data();
}
