#include "engine/access/rewrite.h"

#include "engine/expression/expression.h"
#include "engine/iterator/lists.h"

namespace zve {
namespace {

// In a list there is no place for a comment.
std::string rewriteEntry(const std::string& text, PropertyId property, const Rewrite& rewrite) {
    std::string rewritten = rewrite(text, property);
    return rewritten != text && isCommentedOut(rewritten) ? std::string() : rewritten;
}

std::string rewriteSort(const std::string& sort, const Rewrite& rewrite) {
    const std::vector<ZVE_SORTKEY> before = parseSort(sort);
    std::vector<ZVE_SORTKEY> keys = before;
    for (ZVE_SORTKEY& key : keys) key.expression = rewriteEntry(key.expression, "sort", rewrite);
    std::erase_if(keys, [](const ZVE_SORTKEY& key) { return key.expression.empty(); });
    return keys == before ? sort : sortText(keys);
}

std::string rewriteList(const std::string& list, const Rewrite& rewrite) {
    const std::vector<std::string> before = listTexts(list);
    std::vector<std::string> texts = before;
    for (std::string& text : texts) text = rewriteEntry(text, "by", rewrite);
    return texts == before ? list : textList(texts);
}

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
        const PropertyId property = attribute.property;
        const PropertyRow* row = propertyRow(property, element.section);
        if (!attribute.expression.empty())
            replace(attribute.expression, rewrite(attribute.expression, property));
        if (!row || attribute.value.empty()) continue;
        if (row->kind == ValueKind::EXPRESSION)
            replace(attribute.value, rewrite(attribute.value, property));
        else if (property == PropertyId("sort"))
            replace(attribute.value, rewriteSort(attribute.value, rewrite));
        else if (property == PropertyId("by"))
            replace(attribute.value, rewriteList(attribute.value, rewrite));
    }
    for (Element& child : element.children) found = rewriteExpressions(child, rewrite) || found;
    return found;
}

}  // namespace zve
