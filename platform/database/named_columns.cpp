#include "database/named_columns.h"

#include <algorithm>
#include <span>

#include "ascii/ascii.h"
#include "database/sql_text.h"

namespace {

using Words = std::span<const std::string_view>;
using Tables = std::vector<KX_SELECT::Table>;

bool Begins(Words words, std::initializer_list<std::string_view> wanted) {
    return !words.empty() && kxdbIsOneOf(words[0], wanted);
}
std::string_view TextOf(Words words) {
    if (words.empty()) return {};
    const char* const end = words.back().data() + words.back().size();
    return {words[0].data(), static_cast<std::size_t>(end - words[0].data())};
}

// A value is missing behind these.
bool IsBeforeValue(std::string_view word) {
    return kxdbIsOneOf(word, {"all",      "and",   "any",   "between",   "binary", "by",    "case",
                              "distinct", "div",   "else",  "exists",    "for",    "from",  "glob",
                              "having",   "ilike", "in",    "interval",  "is",     "like",  "mod",
                              "not",      "or",    "order", "partition", "regexp", "rlike", "select",
                              "similar",  "some",  "then",  "when",      "where",  "xor"});
}
bool IsValue(std::string_view word) {
    return kxdbIsOneOf(word, {"current_date", "current_time", "current_timestamp", "current_user", "end",
                              "false", "localtime", "localtimestamp", "null", "true"});
}

// Where the bracket at this place is closed.
std::size_t EndOfBrackets(Words words, std::size_t place) {
    for (int depth = 0; place < words.size(); ++place) {
        depth += words[place] == "(" ? 1 : words[place] == ")" ? -1 : 0;
        if (depth == 0) break;
    }
    return place;
}
Words InBrackets(Words words, std::size_t place) {
    return words.subspan(place + 1, EndOfBrackets(words, place) - place - 1);
}

// The first place from there on, outside of brackets, where one of the words stands.
std::size_t Find(Words words, std::size_t place, std::initializer_list<std::string_view> wanted) {
    while (place < words.size() && !kxdbIsOneOf(words[place], wanted))
        place = words[place] == "(" ? EndOfBrackets(words, place) + 1 : place + 1;
    return std::min(place, words.size());
}

// "name" or "table.name", also "table.*": how many words that takes at the beginning.
std::size_t LengthOfName(Words words) {
    std::size_t length = 1;
    while (length + 1 < words.size() && words[length] == ".") length += 2;
    return length;
}

class Search {
  public:
    explicit Search(KX_DBDIALECT dialect) : dialect_(dialect) {}

    std::vector<KX_NAMEDCOLUMN> in(Words words) {
        expression(words, {});
        return std::move(found_);
    }

  private:
    bool isQuoted(std::string_view word) const { return kxdbIsQuotedName(word, dialect_); }
    bool isText(std::string_view word) const { return kxdbTextIn(word, dialect_).has_value(); }
    bool isName(std::string_view word) const {
        return isQuoted(word) || (kxdbIsWordCharacter(word[0]) && !ascii::isDigit(word[0]));
    }

    void expression(Words words, const Tables& around) {
        bool isBehindValue = false;
        for (std::size_t i = 0; i < words.size();) {
            const std::string_view word = words[i];
            const bool isPlain = !isQuoted(word);
            if (word == "(") {
                brackets(InBrackets(words, i), around);
                i = EndOfBrackets(words, i) + 1;
                isBehindValue = true;
            } else if (word == ":" || (isPlain && kxdbIsOneOf(word, {"as", "collate"}))) {
                // An argument, a type, a collation.
                i += word == ":" && i + 1 < words.size() && words[i + 1] == ":" ? 2 : 1;
                if (i < words.size() && isName(words[i])) i += LengthOfName(words.subspan(i));
                isBehindValue = true;
            } else if (!isName(word)) {
                isBehindValue = isText(word) || word[0] == ']' || ascii::isDigit(word[0]);
                ++i;
            } else if (isPlain && (isBehindValue || IsBeforeValue(word) || IsValue(word))) {
                // Two values never stand side by side: "DESC", "day" of an interval.
                isBehindValue = !IsBeforeValue(word);
                ++i;
            } else {
                i += name(words.subspan(i), around);
                isBehindValue = true;
            }
        }
    }

    // Answers how many words it took.
    std::size_t name(Words words, const Tables& around) {
        const std::size_t length = LengthOfName(words);
        if (length < words.size() && words[length] == "(") {
            const Words values = InBrackets(words, length);
            // Their first word is no column: "extract(year FROM …)".
            const bool hasUnit =
                Begins(words, {"extract", "timestampadd", "timestampdiff"}) && !values.empty();
            brackets(values.subspan(hasUnit ? 1 : 0), around);
            return EndOfBrackets(words, length) + 1;
        }
        const bool isTypeOfText = length < words.size() && isText(words[length]);  // "date '2024-05-31'"
        if (isTypeOfText) return length;
        const std::string table = length > 2 ? kxdbNameIn(words[length - 3], dialect_) : "";
        found_.push_back(
            {TextOf(words.first(length)), {table, kxdbNameIn(words[length - 1], dialect_)}, around});
        return length;
    }

    void brackets(Words words, const Tables& around) {
        if (!Begins(words, {"select", "with"})) return expression(words, around);
        // Each part of a union has tables of its own.
        for (std::size_t begin = 0; begin < words.size();) {
            const std::size_t end = Find(words, begin, {"union", "except", "intersect"});
            read(words.subspan(begin, end - begin), around);
            begin = end + 1;
        }
    }

    void read(Words words, Tables around) {
        const std::size_t from = Find(words, 0, {"from"});
        const std::size_t end = Find(words, from, {"where", "group", "having", "order", "limit", "offset"});
        const Words tables = words.subspan(from, end - from);
        for (KX_SELECT::Table& table : kxdbTablesIn(TextOf(tables), dialect_))
            around.push_back(std::move(table));
        if (!kxdbInnerReads(TextOf(tables), dialect_).empty()) around.emplace_back();
        expression(words.first(from), around);
        for (std::size_t on = Find(tables, 0, {"on"}); on < tables.size();) {
            const std::size_t next =
                Find(tables, on, {",", "inner", "cross", "left", "right", "full", "join"});
            expression(tables.subspan(on + 1, next - on - 1), around);
            on = Find(tables, next, {"on"});
        }
        expression(words.subspan(end), around);
    }

    KX_DBDIALECT dialect_;
    std::vector<KX_NAMEDCOLUMN> found_;
};

}  // namespace

std::vector<KX_NAMEDCOLUMN> kxdbColumnsNamedIn(std::string_view expression, KX_DBDIALECT dialect) {
    return Search(dialect).in(kxdbWords(expression, dialect));
}
