#include "sql_text.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace {

bool isWordCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '$' || c & 0x80;
}

std::size_t endOfQuoted(std::string_view sql, std::size_t at) {
    const char quote = sql[at];
    for (std::size_t end = sql.find(quote, at + 1); end != sql.npos; end = sql.find(quote, end + 2))
        if (end + 1 == sql.size() || sql[end + 1] != quote) return end + 1;
    return sql.size();
}

std::size_t endOfComment(std::string_view sql, std::size_t at) {
    const std::string_view last = sql[at] == '-' ? "\n" : "*/";
    const std::size_t end = sql.find(last, at + 2);
    return end == sql.npos ? sql.size() : end + last.size();
}

std::size_t endOfWord(std::string_view sql, std::size_t at) {
    const auto digit = [&](std::size_t i) {
        return i < sql.size() && std::isdigit(static_cast<unsigned char>(sql[i]));
    };
    const bool number = digit(at) || (sql[at] == '.' && digit(at + 1));
    std::size_t end = at;
    while (end < sql.size() && (isWordCharacter(sql[end]) || (number && sql[end] == '.'))) ++end;
    return std::max(end, at + 1);
}

bool isWord(std::string_view word, std::string_view lower) {
    return std::equal(word.begin(), word.end(), lower.begin(), lower.end(),
                      [](unsigned char a, unsigned char b) { return std::tolower(a) == b; });
}

bool isOneOf(std::string_view word, std::initializer_list<std::string_view> lower) {
    return std::any_of(lower.begin(), lower.end(), [&](auto each) { return isWord(word, each); });
}

bool beginsRead(std::string_view word) {
    return isOneOf(word, {"select", "with"});
}

bool isName(std::string_view word) {
    return word[0] == '"' || word[0] == '`' ||
           (isWordCharacter(word[0]) && !std::isdigit(static_cast<unsigned char>(word[0])));
}

// From the first word up to the second one.
std::string_view between(std::string_view first, std::string_view second) {
    return {first.data(), std::size_t(second.data() - first.data())};
}

}  // namespace

std::vector<std::string_view> kxdbWords(std::string_view sql) {
    std::vector<std::string_view> words;
    for (std::size_t at = 0, end = 0; at < sql.size(); at = end) {
        const std::string_view rest = sql.substr(at);
        const char c = sql[at];
        if (rest.starts_with("--") || rest.starts_with("/*")) {
            end = endOfComment(sql, at);
            continue;
        }
        end = c == '\'' || c == '"' || c == '`' ? endOfQuoted(sql, at) : endOfWord(sql, at);
        if (!std::isspace(static_cast<unsigned char>(c))) words.push_back(sql.substr(at, end - at));
    }
    return words;
}

std::size_t kxdbPlaceholderCount(std::string_view sql) {
    const auto words = kxdbWords(sql);
    return std::count(words.begin(), words.end(), "?");
}

std::optional<KX_DBSELECT> kxdbSplitSelect(std::string_view sql) {
    auto words = kxdbWords(sql);
    words.push_back(sql.substr(sql.size()));
    KX_DBSELECT select;
    std::string_view begin;  // of the item or the tables that are being read
    bool inTables = false;
    int depth = 0;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        if (word == "(") ++depth;
        if (word == ")") --depth;
        if (depth != 0 && !word.empty()) continue;
        if (!begin.data()) {
            if (!isWord(word, "select")) continue;
            select.with = between(sql, word);
            if (isOneOf(words[i + 1], {"distinct", "all"})) ++i;
            begin = words[i + 1];
            continue;
        }
        const bool last = word.empty() || isOneOf(word, {"where", "group", "having", "window", "order",
                                                         "limit", "union", "except", "intersect", ";"});
        const bool from = !inTables && isWord(word, "from");
        if (inTables && last) select.from = between(begin, word);
        if (!inTables && (last || from || word == ",")) select.items.push_back(between(begin, word));
        if (last) return select;
        if (from) inTables = true;
        if (from || (!inTables && word == ",")) begin = words[i + 1];
    }
    return std::nullopt;
}

std::string kxdbWithoutTables(std::string_view expression) {
    auto words = kxdbWords(expression);
    words.push_back(expression.substr(expression.size()));
    std::string text;
    for (std::size_t i = 0; i + 1 < words.size(); ++i) {
        if (isName(words[i]) && words[i + 1] == ".")
            ++i;
        else
            text += between(words[i], words[i + 1]);
    }
    return text;
}

std::vector<std::string_view> kxdbInnerReads(std::string_view tables) {
    std::vector<std::string_view> reads;
    std::string_view before;
    std::string_view begin;
    int depth = 0;  // since the read began
    for (const std::string_view word : kxdbWords(tables)) {
        if (!begin.data() && before == "(" && beginsRead(word)) {
            begin = word;
            depth = 1;
        }
        if (begin.data() && word == "(") ++depth;
        if (begin.data() && word == ")" && --depth == 0)
            reads.push_back(between(std::exchange(begin, {}), word));
        before = word;
    }
    return reads;
}

std::string_view kxdbReadOfView(std::string_view definition) {
    const auto words = kxdbWords(definition);
    const auto read = std::find_if(words.begin(), words.end(), beginsRead);
    return read == words.end() ? std::string_view() : definition.substr(read->data() - definition.data());
}
