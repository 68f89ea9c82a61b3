#include "database/words.h"

#include "ascii/ascii.h"

#include <algorithm>
#include <cctype>

bool kxdbIsSameWord(std::string_view left, std::string_view right) {
    return ascii::sameName(left, right);
}

bool kxdbIsOneOf(std::string_view word, std::initializer_list<std::string_view> words) {
    return std::any_of(words.begin(), words.end(), [&](auto each) { return kxdbIsSameWord(word, each); });
}

bool kxdbBeginsRead(const std::vector<std::string_view>& words) {
    return !words.empty() && kxdbIsOneOf(words.front(), {"select", "with", "values", "table", "("});
}

bool kxdbIsWordCharacter(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '$' || c & 0x80;
}

bool kxdbIsQuotedName(std::string_view word, KX_DBDIALECT dialect) {
    if (word.size() < 2) return false;
    return word[0] == '`' || (word[0] == '"' && !dialect.hasTwoQuotes) ||
           (word[0] == '[' && dialect.kind == KX_DBDIALECT::SQLITE);
}

std::string kxdbNameIn(std::string_view word, KX_DBDIALECT dialect) {
    std::string name(word);
    const char quote = word.size() > 1 ? word[0] : ' ';
    if (quote == '[') return name.substr(1, name.size() - 2);
    if (quote != '"' && quote != '`') {
        // PostgreSQL takes capitals for small letters.
        if (dialect.kind == KX_DBDIALECT::POSTGRES)
            std::ranges::transform(name, name.begin(), ascii::toLower);
        return name;
    }
    name.clear();
    for (std::size_t i = 1; i + 1 < word.size(); ++i) {
        name += word[i];
        if (word[i] == quote) ++i;  // which stands there twice
    }
    return name;
}

std::optional<std::string> kxdbTextIn(std::string_view word, KX_DBDIALECT dialect) {
    const char quote = word.empty() ? ' ' : word[0];
    if (word.size() < 2 || (quote != '\'' && (quote != '"' || !dialect.hasTwoQuotes))) return std::nullopt;
    constexpr std::string_view kSigns = "nrtb0", kMeanings("\n\r\t\b\0", 5);
    std::string text;
    for (std::size_t i = 1; i + 1 < word.size(); ++i) {
        const bool isEscape = word[i] == '\\' && dialect.hasEscapes;
        if (isEscape || word[i] == quote) ++i;  // which stands there twice
        const std::size_t sign = isEscape ? kSigns.find(word[i]) : kSigns.npos;
        text += sign == kSigns.npos ? word[i] : kMeanings[sign];
    }
    return text;
}

namespace {

bool IsBlank(char c) {
    return std::isspace(static_cast<unsigned char>(c));
}

class Reader {
  public:
    Reader(std::string_view sql, KX_DBDIALECT dialect) : sql_(sql), dialect_(dialect) {}

    std::vector<std::string_view> words() const {
        std::vector<std::string_view> words;
        for (std::size_t at = endOfGap(0), end = 0; at < sql_.size(); at = endOfGap(end)) {
            const std::string_view before = words.empty() ? std::string_view() : words.back();
            const bool isEscaped = isPostgres() && kxdbIsSameWord(before, "e") && end == at;
            end = before == ":" && end == at ? endOfArgument(at) : endOfWord(at, isEscaped);
            words.push_back(sql_.substr(at, end - at));
        }
        return words;
    }

  private:
    bool isPostgres() const { return dialect_.kind == KX_DBDIALECT::POSTGRES; }
    bool isMySql() const { return dialect_.kind == KX_DBDIALECT::MYSQL; }
    bool has(std::size_t at, std::string_view text) const { return sql_.substr(at).starts_with(text); }
    std::size_t behind(std::string_view text, std::size_t from) const {
        const std::size_t found = sql_.find(text, from);
        return found == sql_.npos ? sql_.size() : found + text.size();
    }

    std::size_t endOfGap(std::size_t at) const {
        for (std::size_t end = at; at < sql_.size(); at = end) {
            end = IsBlank(sql_[at]) ? at + 1 : endOfComment(at);
            if (end == at) break;
        }
        return at;
    }

    // The same place when none begins there.
    std::size_t endOfComment(std::size_t at) const {
        if (isLineComment(at))
            return std::min(sql_.find_first_of(isPostgres() ? "\r\n" : "\n", at), sql_.size());
        if (!has(at, "/*") || isRun(at)) return at;
        if (!isPostgres()) return behind("*/", at + 2);
        std::size_t end = at + 2;
        for (int depth = 1; depth > 0 && end < sql_.size();) {
            const int change = has(end, "*/") ? -1 : has(end, "/*") ? 1 : 0;
            depth += change;
            end += change ? 2 : 1;
        }
        return end;
    }

    bool isLineComment(std::size_t at) const {
        if (isMySql() && sql_[at] == '#') return true;
        if (!has(at, "--")) return false;
        // "1--1" is a number in MariaDB.
        return !isMySql() || at + 2 == sql_.size() || IsBlank(sql_[at + 2]) ||
               std::iscntrl(static_cast<unsigned char>(sql_[at + 2]));
    }
    bool isRun(std::size_t at) const { return isMySql() && (has(at, "/*!") || has(at, "/*M!")); }

    std::size_t endOfWord(std::size_t at, bool isEscaped) const {
        const char c = sql_[at];
        const bool isOwn = c == '\'' || (c == '"' && dialect_.hasTwoQuotes);
        if (isOwn) return endOfText(at, isEscaped);
        if (c == '"' || c == '`') return endOfQuoted(at, false);
        if (c == '[' && dialect_.kind == KX_DBDIALECT::SQLITE) return behind("]", at + 1);
        if (c == '$' && isPostgres())
            if (const std::size_t end = endOfDollars(at)) return end;
        if (isRun(at)) return behind("!", at);
        if (has(at, "??") && isPostgres()) return at + 2;  // see kxdbReplaceArguments
        return endOfPlain(at);
    }

    // It may hold what begins a comment elsewhere.
    std::size_t endOfArgument(std::size_t at) const {
        std::size_t end = at;
        while (isMySql() && end < sql_.size() && (kxdbIsWordCharacter(sql_[end]) || sql_[end] == '#')) ++end;
        return end > at ? end : endOfWord(at, false);
    }

    std::size_t endOfQuoted(std::size_t at, bool hasEscapes) const {
        const char quote = sql_[at];
        for (++at; at < sql_.size(); ++at) {
            if (hasEscapes && sql_[at] == '\\')
                ++at;
            else if (sql_[at] == quote && !has(at + 1, {&quote, 1}))
                return at + 1;
            else if (sql_[at] == quote)
                ++at;
        }
        return sql_.size();
    }

    // A text that goes on in the next line keeps its escapes.
    std::size_t endOfText(std::size_t at, bool isEscaped) const {
        std::size_t end = endOfQuoted(at, isEscaped || dialect_.hasEscapes);
        while (isEscaped) {
            const std::size_t next = endOfGap(end);
            if (!has(next, "'") || sql_.substr(end, next - end).find_first_of("\r\n") == sql_.npos) break;
            end = endOfQuoted(next, true);
        }
        return end;
    }

    // "$$it's$$", "$tag$it's$tag$"; 0: it is none.
    std::size_t endOfDollars(std::size_t at) const {
        std::size_t end = at + 1;
        while (end < sql_.size() && kxdbIsWordCharacter(sql_[end]) && sql_[end] != '$') ++end;
        if (!has(end, "$") || (end > at + 1 && ascii::isDigit(sql_[at + 1]))) return 0;
        return behind(sql_.substr(at, end + 1 - at), end + 1);
    }

    std::size_t endOfPlain(std::size_t at) const {
        const auto digit = [&](std::size_t i) { return i < sql_.size() && ascii::isDigit(sql_[i]); };
        const bool isNumber = digit(at) || (sql_[at] == '.' && digit(at + 1));
        std::size_t end = at;
        while (end < sql_.size() && (kxdbIsWordCharacter(sql_[end]) || (isNumber && sql_[end] == '.'))) ++end;
        return std::max(end, at + 1);
    }

    std::string_view sql_;
    KX_DBDIALECT dialect_;
};

}  // namespace

std::vector<std::string_view> kxdbWords(std::string_view sql, KX_DBDIALECT dialect) {
    return Reader(sql, dialect).words();
}
