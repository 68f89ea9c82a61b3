#include "engine/access/rewrite.h"

#include <utility>

#include "engine/expression/expression.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/scanner.h"

namespace zve {
namespace {

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t end = text.find(separator); end != text.npos; end = text.find(separator)) {
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    parts.emplace_back(text);
    return parts;
}

std::string join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (const std::string& part : parts) (text += &part == parts.data() ? "" : separator) += part;
    return text;
}

// Commas within brackets and texts part nothing.
std::vector<std::string> splitExpressions(const std::string& list) {
    std::vector<std::string> parts;
    std::size_t begin = 0;
    int open = 0;
    replaceWords(list, [&](const Lexer& lexer) -> std::optional<std::string> {
        const Token& word = lexer.current();
        open += word.is("(") - word.is(")");
        if (open == 0 && word.is(",")) {
            parts.emplace_back(trimmed(std::string_view(list).substr(begin, word.begin - begin)));
            begin = word.end;
        }
        return std::nullopt;
    });
    parts.emplace_back(trimmed(std::string_view(list).substr(begin)));
    return parts;
}

bool isOfName(char c) {
    return (c & 0x80) || c == '_' || c == '$' || (c >= '0' && c <= '9') ||
           (toLower(c) >= 'a' && toLower(c) <= 'z');
}

// Rewrites one value, which keeps its form; one in which nothing changes stays as it was written.
class Referring {
  public:
    Referring(const Rewrite& rewrite, const Use& use) : rewrite_(rewrite), use_(use) {}

    std::string rewritten(const std::string& value, const PropertyRow& row) const {
        switch (row.kind == ValueKind::EXPRESSION ? Refers::BY_EXPRESSION : row.refers) {
            case Refers::NOT:
                return value;
            case Refers::BY_EXPRESSION:
                return rewrite_(value, use_);
            case Refers::BY_SORT_KEYS:
                return sortKeys(value);
            case Refers::BY_LIST:
                return list(value, listTexts(value), [](std::vector<std::string> texts) {
                    if (texts.empty()) texts.emplace_back();  // a group goes by something
                    return textList(texts);
                });
            case Refers::BY_ARGUMENTS:
                return arguments(value);
            case Refers::BY_COMMAS:
                return list(value, splitExpressions(value),
                            [](const std::vector<std::string>& texts) { return join(texts, ", "); });
            case Refers::BY_TABS:
                return names(value);
            case Refers::BY_PLACEHOLDERS:
                return placeholders(value);
            case Refers::BY_NAMED_EXPRESSIONS:
                return namedExpressions(value);
            case Refers::BY_METHOD_ARGUMENTS:
                return methodArguments(value);
            case Refers::BY_NUMBER:
                return name(value).value_or(value);
        }
        return value;
    }

  private:
    // Nothing for one that is gone: lists have no place for a comment.
    std::optional<std::string> piece(const std::string& text) const {
        std::string rewritten = rewrite_(text, use_);
        if (rewritten != text && isCommentedOut(rewritten)) return std::nullopt;
        return rewritten;
    }
    // A column without a name goes by its number.
    std::optional<std::string> name(const std::string& text) const {
        const bool isNumber = !text.empty() && text.find_first_not_of("0123456789") == text.npos;
        std::optional<std::string> rewritten = piece(isNumber ? '#' + text : text);
        if (isNumber && rewritten && rewritten->starts_with('#')) rewritten->erase(0, 1);
        return rewritten;
    }

    template <typename Join>
    std::string list(const std::string& value, const std::vector<std::string>& before, Join joined) const {
        std::vector<std::string> texts;
        for (const std::string& text : before)
            if (std::optional<std::string> rewritten = piece(text)) texts.push_back(*std::move(rewritten));
        return texts == before ? value : joined(std::move(texts));
    }

    std::string sortKeys(const std::string& sort) const {
        const std::vector<ZVE_SORTKEY> before = parseSort(sort);
        std::vector<ZVE_SORTKEY> keys;
        for (const ZVE_SORTKEY& key : before)
            if (std::optional<std::string> expression = piece(key.expression))
                keys.push_back({*std::move(expression), key.descending});
        return keys == before ? sort : sortText(keys);
    }

    std::string arguments(const std::string& value) const {
        const std::vector<std::string> before = listTexts(value);
        std::vector<std::string> texts;
        for (const std::string& text : before) texts.push_back(piece(text).value_or(" "));
        if (texts == before) return value;
        for (std::string& text : texts) text = textList({text});
        return '(' + join(texts, ",") + ')';
    }

    std::string names(const std::string& value) const {
        std::vector<std::string> kept;
        for (const std::string& text : split(value, '\t'))
            if (std::optional<std::string> rewritten = name(text)) kept.push_back(*std::move(rewritten));
        return join(kept, "\t");
    }

    // SQL, which may have texts in quotes.
    std::string placeholders(const std::string& sql) const {
        std::string made;
        char quote = 0;
        for (std::size_t at = 0; at < sql.size();) {
            const char c = sql[at];
            made += c;
            ++at;
            if (quote ? c == quote : c == '\'' || c == '"') quote = quote ? 0 : c;
            if (quote || c != ':') continue;
            const std::size_t begin = at;
            while (at < sql.size() && isOfName(sql[at])) ++at;
            const std::string text = sql.substr(begin, at - begin);
            made += text.empty() ? text : name(text).value_or(text);
        }
        return made;
    }

    std::string namedExpressions(const std::string& value) const {
        std::vector<std::string> kept;
        for (const std::string& entry : split(value, '|')) {
            const std::size_t open = entry.find_first_of("'\"");
            const std::size_t close = open == entry.npos ? open : entry.rfind(entry[open]);
            if (open == close) {
                kept.push_back(entry);
                continue;
            }
            if (const std::optional<std::string> rewritten = piece(entry.substr(open + 1, close - open - 1)))
                kept.push_back(entry.substr(0, open + 1) + *rewritten + entry.substr(close));
        }
        return join(kept, "|");
    }

    // What stands behind an equals sign; the names of the arguments are the procedure's own.
    std::string methodArguments(const std::string& value) const {
        std::string made;
        std::size_t copied = 0;
        bool isTaken = false;
        for (Scanner scanner(value); !scanner.atEnd();) {
            isTaken = isTaken || scanner.peek() == '=';
            if (!scanner.take('"')) {
                scanner.moveTo(scanner.position() + 1);
                continue;
            }
            const std::size_t begin = scanner.position();
            const std::optional<std::string_view> quoted = scanner.quoted('"');
            if (!quoted) break;
            if (!std::exchange(isTaken, false)) continue;
            const std::string text = unescapeQuoted(*quoted);
            made += value.substr(copied, begin - copied) + escapeQuoted(piece(text).value_or(text));
            copied = begin + quoted->size();
        }
        return made + value.substr(copied);
    }

    const Rewrite& rewrite_;
    const Use& use_;
};

}  // namespace

std::string replaceWords(const std::string& expression,
                         const std::function<std::optional<std::string>(const Lexer&)>& replacement) {
    std::string replaced;
    std::size_t kept = 0;
    try {
        for (Lexer lexer(expression); lexer.current().kind != Token::Kind::End; lexer.next()) {
            const std::optional<std::string> word = replacement(lexer);
            if (!word) continue;
            replaced += expression.substr(kept, lexer.current().begin - kept) + *word;
            kept = lexer.current().end;
        }
    } catch (const ExpressionError&) {
        return expression;
    }
    return replaced + expression.substr(kept);
}

std::string_view nameAt(const Lexer& lexer) {
    const Token& word = lexer.current();
    return word.kind == Token::Kind::Name && lexer.following() != '(' ? word.text : std::string_view();
}

bool rewriteExpressions(Element& element, const Rewrite& rewrite) {
    bool found = false;
    const auto replace = [&found](std::string& text, std::string rewritten) {
        found = found || text != rewritten;
        text = std::move(rewritten);
    };
    for (Attribute& attribute : element.attributes) {
        const Use use{attribute.property, element};
        if (!attribute.expression.empty()) replace(attribute.expression, rewrite(attribute.expression, use));
        const PropertyRow* row = propertyRow(attribute.property, element.section);
        if (row && !attribute.value.empty())
            replace(attribute.value, Referring(rewrite, use).rewritten(attribute.value, *row));
    }
    for (Element& child : element.children) found = rewriteExpressions(child, rewrite) || found;
    return found;
}

// Its own comments must not end the one around it.
std::string commentedOut(std::string expression) {
    for (std::size_t end = expression.find("*/"); end != expression.npos; end = expression.find("*/", end))
        expression.insert(end + 1, " ");
    return "/* " + expression + " */";
}

std::string withoutGroup(const std::string& expression, int gone, int left) {
    bool isValid = true;
    std::string before, last;  // the two words in front
    std::string renumbered = replaceWords(expression, [&](const Lexer& lexer) -> std::optional<std::string> {
        const Token& word = lexer.current();
        const auto* level = std::get_if<std::int64_t>(&word.value);
        const bool namesGroup = before == "for" && last == "group" && level;
        before = std::exchange(last, word.text);
        if (!namesGroup || *level < gone) return std::nullopt;
        if (*level > gone) return std::to_string(*level - 1);
        isValid = isValid && gone <= left;
        return std::nullopt;
    });
    return isValid ? renumbered : commentedOut(expression);
}

ColumnChanges renamed(std::string_view from, const std::string& to) {
    return {{{lowerCase(from), to}}, {}};
}

std::string followColumns(const std::string& expression, const ColumnChanges& changes) {
    bool isGone = false;
    std::string followed = replaceWords(expression, [&](const Lexer& lexer) -> std::optional<std::string> {
        const std::string_view called = nameAt(lexer);
        const auto name = called.empty() ? changes.names.end() : changes.names.find(called);
        if (name != changes.names.end()) {
            isGone = isGone || name->second.empty();
            return name->second;
        }
        if (lexer.current().kind != Token::Kind::Column) return std::nullopt;
        const auto place = static_cast<std::size_t>(std::get<std::int64_t>(lexer.current().value) - 1);
        if (place >= changes.numbers.size()) return std::nullopt;
        isGone = isGone || changes.numbers[place] == 0;
        return '#' + std::to_string(changes.numbers[place]);
    });
    return isGone ? commentedOut(expression) : followed;
}

}  // namespace zve
