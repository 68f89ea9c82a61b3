#pragma once

#include "engine/access/path.h"

namespace zve {

// The text and values of a check box from its pairs, or from "text TAB on/off/other" in older objects.
void readCodeTable(std::string_view table, Element& control);

// A check box's text and values stand with the control and again in the code table of its column.
// After a change of one place the other one follows.
void keepCheckBoxInStep(Object& object, const Place& changed);

}  // namespace zve
