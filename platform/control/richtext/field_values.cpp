// What the fields of a rich text say for a row, and which of them people may type into.
#include <algorithm>

#include "control/richtext/rich_text.h"
#include "engine/access/scope.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "richtext/fields.h"

namespace control {

void RichText::addField(const ZVE_RICHTEXTFIELD& says, int units, const zve::Scope& scope) {
    constexpr int kTwipsInInch = 1440;
    const std::string name = zve::lowerCase(says.name);
    const auto source = scope.findName(name);
    if (!source) return;
    const zve::Element* column = object_.tableColumn(object_.columnNumber(name));
    const int dpi = ScreenResolution().cx;
    Field& field = fields_[name];
    field.source = *source;
    field.says = says;
    if (!says.autosizesWidth)
        field.width = MulDiv(looks::UnitsToPixelsX(units, dpi, says.width), kTwipsInInch, dpi);
    field.isTyped = column && source->kind == zve::Reference::Kind::Column && column->flag("update");
}

void RichText::addCommonField(std::string name, std::string_view expression, const zve::Scope& scope) {
    std::string error;
    auto compiled = zve::Expression::compile(expression, scope, error);
    if (!compiled || fields_.contains(name)) return;
    Field& field = fields_[std::move(name)];
    field.source.type = compiled->type();
    field.own = std::make_unique<zve::Evaluator>(std::move(*compiled), placement_);
    field.says.visible = true;
}

const RichText::Field* RichText::find(std::string_view name) const {
    const auto found = fields_.find(zve::lowerCase(name));
    return found == fields_.end() ? nullptr : &found->second;
}

int RichText::typedColumn(std::string_view name) const {
    const Field* field = find(name);
    return field && field->isTyped ? field->source.index : 0;
}

std::string RichText::valueOf(const Field& field, long row) const {
    if (!field.says.visible) return {};
    const zve::Value value = field.own ? field.own->evaluate(row) : placement_.value(field.source, row);
    std::string text = zve::show(value, field.says.format, field.source.type).text;
    std::erase(text, '\r');
    return text;
}

bool RichText::fill(richtext::Piece& piece, long row) const {
    constexpr richtext::Alignment kAlignments[] = {richtext::Alignment::Left, richtext::Alignment::Right,
                                                   richtext::Alignment::Center};
    const Field* field = find(piece.field);
    piece.hasLines = field && field->says.multiLine;
    richtext::SetValue(piece, field ? valueOf(*field, row) : "");
    piece.locked = !field || !field->isTyped;
    if (!field) return true;
    piece.width = field->width;
    piece.alignment = kAlignments[std::clamp(field->says.alignment, 0, 2)];
    return !field->says.removesLine || !piece.text.empty();
}

}  // namespace control
