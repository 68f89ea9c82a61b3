// For tests: where a property stands in the property view, and what its list offers.
#pragma once

#include "host/propertyview.h"
#include "win32/types.h"

// In the client area of the view's window; also names of groups. Empty when there is no such row.
RECT PropertyRowRect(HWND view, std::string_view name);
// The values among which a person chooses in a row with such a descriptor, once `choose` has changed its list
// for the object at hand.
std::vector<std::string> OfferedValues(std::string_view descriptor,
                                       const std::function<void(IKX_ChoiceList&)>& choose);
