#include "painter/editing/rename.h"

#include "painter/editing/edit.h"

std::string pzvRenameInExpression(const std::string& expression, const std::string& from,
                                  const std::string& to) {
    if (expression.size() < from.size()) return expression;
    return zve::replaceWords(expression, [&](const zve::Lexer& lexer) -> std::optional<std::string> {
        return zve::nameAt(lexer) == from ? std::optional(to) : std::nullopt;
    });
}

void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to) {
    if (from.empty()) return;
    pzvRewriteExpressions(painter, [&](const std::string& expression, zve::PropertyId) {
        return pzvRenameInExpression(expression, from, to);
    });
}

void pzvRewriteExpressions(PZV_PAINTER& painter, const zve::Rewrite& rewrite) {
    std::vector<std::pair<PZV_CONTROL*, PZV_SOURCE>> rewritten;
    for (const auto& [id, control] : painter.controls) {
        if (!control->source) continue;
        zve::Element source = *control->source;
        if (zve::rewriteExpressions(source, rewrite))
            rewritten.emplace_back(control.get(), std::make_shared<const zve::Element>(std::move(source)));
    }
    for (const auto& [control, source] : rewritten)
        pzvEditControls(painter, PZVSTEP_CHANGE, {control},
                        [&](PZV_SAVEDCONTROL& saved) { saved.record.source = source; });
    zve::Object design = painter.object->source->object;
    bool found = false;
    for (zve::Element& element : design.elements) found = zve::rewriteExpressions(element, rewrite) || found;
    if (found)
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.elements = std::move(design.elements); });
}
