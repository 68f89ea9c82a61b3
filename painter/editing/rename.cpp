#include "painter/editing/rename.h"

#include "control/kept_reports.h"
#include "engine/expression/expression.h"
#include "painter/editing/edit.h"
#include "painter/editing/template_references.h"
#include "richtext/richtext.h"

namespace {

// The fields of a rich text: those that are gone leave it.
bool RewriteText(zve::Element& band, const zve::Rewrite& rewrite) {
    constexpr zve::PropertyId kText = "text";
    richtext::Document text = richtext::ReadRtf(band.value(kText));
    bool found = false;
    for (richtext::Paragraph& paragraph : text)
        std::erase_if(paragraph.pieces, [&](richtext::Piece& piece) {
            if (piece.field.empty()) return false;
            std::string field = rewrite(piece.field, {kText, band});
            if (field == piece.field) return false;
            found = true;
            piece.field = std::move(field);
            return zve::isCommentedOut(piece.field);
        });
    if (found) band.set(kText, richtext::WriteRtf(text));
    return found;
}

bool IsRichText(const PZV_PAINTER& painter, const zve::Element& element) {
    using enum zve::Section;
    const bool isPart = element.section == DETAIL || element.section == HEADER || element.section == FOOTER;
    return isPart && painter.style() == PZV_STYLE::RICHTEXT;
}

}  // namespace

void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to) {
    if (from.empty()) return;
    const zve::ColumnChanges changes = zve::renamed(from, to);
    pzvRewriteExpressions(painter, [&](const std::string& expression, const zve::Use&) {
        return zve::followColumns(expression, changes);
    });
    zve::Object design = painter.object->source->object;
    if (zveRenameKeptReports(design, from, to))
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.elements = std::move(design.elements); });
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
        pzvEditControls(painter, PZVSTEP_CHANGE, {control}, [&](PZV_SAVEDCONTROL& saved) {
            saved.record.source = source;
            saved.record.resultType = 0;  // found anew
        });
    zve::Object design = painter.object->source->object;
    bool found = false;
    for (zve::Element& element : design.elements) {
        found = zve::rewriteExpressions(element, rewrite) || found;
        if (IsRichText(painter, element)) found = RewriteText(element, rewrite) || found;
        if (element.section == zve::Section::EXPORT_XML)
            found = pzvRewriteTemplates(painter, element, rewrite) || found;
    }
    if (found)
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.elements = std::move(design.elements); });
}
