#include "painter/editing/rename.h"

#include "engine/iterator/lists.h"
#include "painter/editing/edit.h"
#include "painter/object/modify.h"

namespace {

using zve::Element;

// In a list there is no place for a comment.
std::string RewriteEntry(const std::string& text, zve::PropertyId property, const PZV_REWRITE& rewrite) {
    std::string rewritten = rewrite(text, property);
    return rewritten != text && pzvIsCommentedOut(rewritten) ? std::string() : rewritten;
}

std::string RewriteSort(const std::string& sort, const PZV_REWRITE& rewrite) {
    const std::vector<ZVE_SORTKEY> before = zve::parseSort(sort);
    std::vector<ZVE_SORTKEY> keys = before;
    for (ZVE_SORTKEY& key : keys) key.expression = RewriteEntry(key.expression, "sort", rewrite);
    std::erase_if(keys, [](const ZVE_SORTKEY& key) { return key.expression.empty(); });
    return keys == before ? sort : zve::sortText(keys);
}

std::string RewriteList(const std::string& list, const PZV_REWRITE& rewrite) {
    const std::vector<std::string> before = zve::listTexts(list);
    std::vector<std::string> texts = before;
    for (std::string& text : texts) text = RewriteEntry(text, "by", rewrite);
    return texts == before ? list : zve::textList(texts);
}

}  // namespace

std::string pzvReplaceWords(const std::string& expression,
                            const std::function<std::optional<std::string>(const zve::Lexer&)>& replacement) {
    std::string replaced;
    std::size_t kept = 0;
    try {
        for (zve::Lexer lexer(expression); lexer.current().kind != zve::Token::Kind::End; lexer.next()) {
            const std::optional<std::string> word = replacement(lexer);
            if (!word) continue;
            replaced += expression.substr(kept, lexer.current().begin - kept) + *word;
            kept = lexer.current().end;
        }
    } catch (const zve::ExpressionError&) {
        return expression;
    }
    return replaced + expression.substr(kept);
}

bool pzvRewriteExpressions(Element& element, const PZV_REWRITE& rewrite) {
    bool found = false;
    const auto replace = [&found](std::string& text, std::string rewritten) {
        found = found || text != rewritten;
        text = std::move(rewritten);
    };
    for (zve::Attribute& attribute : element.attributes) {
        const zve::PropertyId property = attribute.property;
        const zve::PropertyRow* row = zve::propertyRow(property, element.section);
        if (!attribute.expression.empty())
            replace(attribute.expression, rewrite(attribute.expression, property));
        if (!row || attribute.value.empty()) continue;
        if (row->kind == zve::ValueKind::EXPRESSION)
            replace(attribute.value, rewrite(attribute.value, property));
        else if (property == zve::PropertyId("sort"))
            replace(attribute.value, RewriteSort(attribute.value, rewrite));
        else if (property == zve::PropertyId("by"))
            replace(attribute.value, RewriteList(attribute.value, rewrite));
    }
    for (Element& child : element.children) found = pzvRewriteExpressions(child, rewrite) || found;
    return found;
}

void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to) {
    if (from.empty()) return;
    const PZV_REWRITE rename = [&](const std::string& expression, zve::PropertyId) {
        if (expression.size() < from.size()) return expression;
        return pzvReplaceWords(expression, [&](const zve::Lexer& lexer) -> std::optional<std::string> {
            const zve::Token& word = lexer.current();
            if (word.kind != zve::Token::Kind::Name || word.text != from || lexer.following() == '(')
                return std::nullopt;
            return to;
        });
    };
    std::vector<std::pair<PZV_CONTROL*, PZV_SOURCE>> renamed;
    for (const auto& [id, control] : painter.controls) {
        if (!control->source) continue;
        Element source = *control->source;
        if (pzvRewriteExpressions(source, rename))
            renamed.emplace_back(control.get(), std::make_shared<const Element>(std::move(source)));
    }
    for (const auto& [control, source] : renamed)
        pzvEditControls(painter, PZVSTEP_CHANGE, {control},
                        [&](PZV_SAVEDCONTROL& saved) { saved.record.source = source; });
    zve::Object design = painter.object->source->object;
    bool found = false;
    for (Element& element : design.elements) found = pzvRewriteExpressions(element, rename) || found;
    if (found)
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.elements = std::move(design.elements); });
}
