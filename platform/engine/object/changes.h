#pragma once

#include "engine/object/model.h"

namespace zve {

// An element as it was read, with what changed between its first remaking and now. Rounded measures, other
// words for the same value and keys that nobody here knows stay as they were read.
// Columns and templates inside it stay too: they are elements of their own.
Element withChanges(Element read, const Element& made, const Element& now);

}  // namespace zve
