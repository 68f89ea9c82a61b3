// From the engine's records, whose texts belong to the compiled object, to the painter's own.
#pragma once

#include <string>

#include "engine/iterator/iterator.h"
#include "painter/object/control.h"

constexpr int kNormalWeight = 400;  // of a font that states none

inline std::string ExpressionOf(const ZVE_ATTR& attribute) {
    return std::string(attribute.expression);
}

inline PZV_TEXTATTR TextOf(const ZVE_ATTR& attribute) {
    if (!attribute.isSet) return {};
    return {std::string(attribute.value), ExpressionOf(attribute)};
}

inline PZV_NUMBERATTR NumberOf(const ZVE_ATTR& attribute, int whenUnset = 0) {
    return {attribute.number(whenUnset), ExpressionOf(attribute)};
}

inline PZV_HTMLPART HtmlOf(const ZVE_HTML& html) {
    return {.link = TextOf(html.link),
            .linkTarget = TextOf(html.linkTarget),
            .linkArgs = TextOf(html.linkArgs),
            .appendedHtml = TextOf(html.appendedHtml),
            .valueIsHtml = NumberOf(html.valueIsHtml)};
}
