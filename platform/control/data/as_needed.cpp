#include "control/data/as_needed.h"

#include <algorithm>

#include "engine/access/scope.h"

namespace control {
namespace {

bool AddsUp(const zve::Element& element, const zve::ObjectScope& scope) {
    const auto one = [&](std::string_view text) {
        std::string error;
        const auto expression = zve::Expression::compile(text, scope, error);
        return expression && expression->hasTotals();
    };
    return one(element.value("expression")) || one(element.value("compute")) ||
           std::ranges::any_of(element.attributes,
                               [&](const zve::Attribute& attribute) { return one(attribute.expression); }) ||
           std::ranges::any_of(element.children,
                               [&](const zve::Element& child) { return AddsUp(child, scope); });
}

}  // namespace

bool MayWait(const ZVE_OBJECT& object) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(&object);
    if (!header.retrieveAsNeeded || !header.sort.empty() || !header.filter.empty()) return false;
    const zve::ObjectScope scope(object);
    return std::ranges::none_of(object.object.elements, [&](const zve::Element& element) {
        return element.section == zve::Section::REPORT || element.section == zve::Section::GRAPH ||
               element.section == zve::Section::CROSSTAB ||
               (element.section == zve::Section::GROUP && element.has("sort")) || AddsUp(element, scope);
    });
}

}  // namespace control
