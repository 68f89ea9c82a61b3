// The text beside a check box and the values that it stands for. Objects keep both twice, with the control
// and in the code table of its column: whichever is changed, the other one follows.
#pragma once

#include "engine/access/path.h"

namespace zve {

// The text and values of a check box from its pairs, or from "text TAB on/off/other" in older objects.
void readCodeTable(std::string_view table, Element& control);

// To be called after a change of either place.
void keepCheckBoxInStep(Object& object, const Place& changed);

}  // namespace zve
