// What the object's XML templates refer to, and how they follow it.
#pragma once

#include <set>

#include "engine/access/rewrite.h"
#include "painter/object/painter.h"
#include "runtime/xml/xml.h"

namespace xmltemplate {

// An attribute's value, or the text of a CDATA section, may have a condition behind it.
struct Value {
    std::string text, condition;
};
Value splitValue(std::string_view value);
std::string joinValue(const Value& value);

// Controls go by exactly their names: in other letters, and within attributes, a text is only a text. Those
// that are gone leave the template. False when nothing changed.
bool rewriteReferences(IKX_XmlNode& root, const PZV_PAINTER& painter, const std::set<std::string>& controls,
                       const zve::Rewrite& rewrite, const zve::Use& use);

}  // namespace xmltemplate

// Those that the object's export section keeps. To be called within the edit that changes the names.
bool pzvRewriteTemplates(const PZV_PAINTER& painter, zve::Element& section, const zve::Rewrite& rewrite);
