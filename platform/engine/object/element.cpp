#include <charconv>
#include <utility>

#include "engine/object/model.h"
#include "engine/property/letter_case.h"
#include "engine/source/written_order.h"

namespace zve {

bool flagIn(std::string_view text) {
    return text == "1" || sameName(text, "yes") || sameName(text, "true");
}

std::int32_t numberIn(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
    if (text.starts_with('+')) text.remove_prefix(1);
    std::int64_t number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ptr == text.data())
        return flagIn(text);
    return fitsNumber(number) ? static_cast<std::int32_t>(number) : 0;
}

std::string_view Attribute::name() const {
    if (foreignName) return *foreignName;
    return property.known() ? nameOf(property) : std::string_view();
}

const Attribute* Element::attribute(PropertyId id) const {
    for (const Attribute& attribute : attributes)
        if (attribute.property == id && attribute.index == 0) return &attribute;
    return nullptr;
}

Attribute* Element::attribute(PropertyId id) {
    return const_cast<Attribute*>(std::as_const(*this).attribute(id));
}

std::string_view Element::value(PropertyId id) const {
    if (const Attribute* found = attribute(id)) return found->value;
    const PropertyRow* row = propertyRow(id, section);
    return row ? row->fallback : std::string_view();
}

std::string_view Element::expression(PropertyId id) const {
    const Attribute* found = attribute(id);
    return found ? std::string_view(found->expression) : std::string_view();
}

long Element::number(PropertyId id) const {
    return numberIn(value(id));
}

bool Element::flag(PropertyId id) const {
    return flagIn(value(id));
}

void Element::set(PropertyId id, std::string value, std::string expression) {
    Attribute* target = attribute(id);
    if (!target) target = &addAttribute(*this, id);
    const PropertyRow* row = propertyRow(id, section);
    if (row && row->kind == ValueKind::LIST)
        target->form = Form::LIST;
    else if (!expression.empty() || !row || row->takesExpression || row->kind == ValueKind::TEXT ||
             row->kind == ValueKind::RANGE || row->kind == ValueKind::EXPRESSION)
        target->form = Form::QUOTED;
    else if (target->form != Form::QUOTED)
        target->form = Form::BARE;
    target->value = std::move(value);
    target->expression = std::move(expression);
}

void Element::unset(PropertyId id) {
    std::erase_if(attributes, [&](const Attribute& attribute) { return attribute.property == id; });
}

}  // namespace zve
