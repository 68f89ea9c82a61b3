// Templates to start from.
#pragma once

#include "views/template/references.h"

namespace xmltemplate {

// What the elements of an object's new templates are called after; empty when the object has no name.
std::string defaultRootName(const PZV_PAINTER& painter);

// The root element, and the one that each row repeats.
Document newTemplate(const PZV_PAINTER& painter);
// The same with an element for each group, column and nested report of the design.
Document newDefaultTemplate(const PZV_PAINTER& painter);

}  // namespace xmltemplate
