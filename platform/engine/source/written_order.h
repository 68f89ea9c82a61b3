// Where a new attribute stands among the others of its section, and which ones a section never leaves out.
// The order itself is a table in property/rows.h.
#pragma once

#include "engine/object/model.h"

namespace zve {

// Makes an attribute where it belongs among those that the element has.
Attribute& addAttribute(Element& element, PropertyId property);

// Whether a section of that kind never leaves it out.
bool isAlwaysWritten(Section section, PropertyId property);

// Adds what a section of its kind always says, as the engine takes it for unset.
void addUsualAttributes(Element& element);
// The same in a rich text, whose sections say other things in another order.
void completeInRichText(Element& element);

}  // namespace zve
