// The text beside a check box and the values that it stands for. Objects keep both twice, with the control
// and in the code table of its column: whichever is changed, the other one follows.
#pragma once

#include <optional>

#include "engine/access/path.h"

namespace zve {

// The text and values of a check box from its pairs, or from "text TAB on/off/other" in older objects.
void readCodeTable(std::string_view table, Element& control);

// The control with its states, also where the code table is all that says them.
Element withStates(Element control, std::string_view table);
// The same for the control whose states the place is about; nothing where it has them already.
std::optional<Element> controlWithStates(const Object& object, const Place& place);

// To be called after a change of either place.
void keepCheckBoxInStep(Object& object, const Place& changed);

}  // namespace zve
