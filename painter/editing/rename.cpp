#include "painter/editing/rename.h"

#include "engine/expression/lexer.h"
#include "engine/iterator/lists.h"
#include "painter/editing/edit.h"

namespace {

using zve::Element;

struct Renaming {
    const std::string& from;
    const std::string& to;

    // A text that is no expression stays as it is.
    std::string in(const std::string& expression) const {
        std::string renamed;
        std::size_t kept = 0;
        try {
            for (zve::Lexer lexer(expression); lexer.current().kind != zve::Token::Kind::End; lexer.next()) {
                const zve::Token& word = lexer.current();
                if (word.kind != zve::Token::Kind::Name || word.text != from || lexer.following() == '(')
                    continue;
                renamed += expression.substr(kept, word.begin - kept) + to;
                kept = word.end;
            }
        } catch (const zve::ExpressionError&) {
            return expression;
        }
        return renamed + expression.substr(kept);
    }

    std::string inSort(const std::string& sort) const {
        std::vector<ZVE_SORTKEY> keys = zve::parseSort(sort);
        for (ZVE_SORTKEY& key : keys) key.expression = in(key.expression);
        return zve::sortText(keys);
    }
    std::string inList(const std::string& list) const {
        std::vector<std::string> texts = zve::listTexts(list);
        for (std::string& text : texts) text = in(text);
        return zve::textList(texts);
    }

    // False when it doesn't use the name.
    bool apply(Element& element) const {
        bool found = false;
        const auto replace = [&found](std::string& text, std::string renamed) {
            found = found || text != renamed;
            text = std::move(renamed);
        };
        for (zve::Attribute& attribute : element.attributes) {
            const zve::PropertyRow* row = zve::propertyRow(attribute.property, element.section);
            const bool mentions = attribute.value.size() >= from.size();
            replace(attribute.expression, in(attribute.expression));
            if (!row || !mentions) continue;
            if (row->kind == zve::ValueKind::EXPRESSION)
                replace(attribute.value, in(attribute.value));
            else if (attribute.property == zve::PropertyId("sort"))
                replace(attribute.value, inSort(attribute.value));
            else if (attribute.property == zve::PropertyId("by"))
                replace(attribute.value, inList(attribute.value));
        }
        for (Element& child : element.children) found = apply(child) || found;
        return found;
    }
};

}  // namespace

void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to) {
    if (from.empty()) return;
    const Renaming renaming{from, to};
    std::vector<std::pair<PZV_CONTROL*, PZV_SOURCE>> renamed;
    for (const auto& [id, control] : painter.controls) {
        if (!control->source) continue;
        Element source = *control->source;
        if (renaming.apply(source))
            renamed.emplace_back(control.get(), std::make_shared<const Element>(std::move(source)));
    }
    for (const auto& [control, source] : renamed)
        pzvEditControls(painter, PZVSTEP_CHANGE, {control},
                        [&](PZV_SAVEDCONTROL& saved) { saved.record.source = source; });
    zve::Object design = painter.object->source->object;
    bool found = false;
    for (Element& element : design.elements) found = renaming.apply(element) || found;
    if (found)
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.elements = std::move(design.elements); });
}
