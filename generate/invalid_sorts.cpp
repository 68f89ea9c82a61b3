#include "generate/invalid_sorts.h"

#include "engine/iterator/lists.h"
#include "painter/object/expressions.h"

namespace {

std::optional<std::string> WhyInvalid(PZV_EXPRREQUEST& request, std::string_view sort) {
    for (ZVE_SORTKEY& key : zve::parseSort(sort)) {
        request.text = std::move(key.expression);
        if (!zveParseExpression(request)) return request.error;
    }
    return std::nullopt;
}

}  // namespace

std::optional<std::string> pzvDropInvalidSorts(const PZV_PAINTER& painter, zve::Object& object) {
    std::optional<std::string> firstReason;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    for (zve::Element& element : object.elements) {
        if (element.section != zve::Section::TABLE && element.section != zve::Section::GROUP) continue;
        const std::optional<std::string> reason = WhyInvalid(request, element.value("sort"));
        if (!reason) continue;
        if (!firstReason) firstReason = reason;
        std::erase_if(element.attributes, [](const zve::Attribute& attribute) {
            return attribute.property == zve::PropertyId("sort");
        });
    }
    return firstReason;
}
