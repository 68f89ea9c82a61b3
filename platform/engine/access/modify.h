// Modify: how programs change an object by texts such as "name.x='10' #2.visible=0", and what is refused.
// What a single value may be: property_values.h.
#pragma once

#include <string>
#include <string_view>

struct ZVE_OBJECT;

namespace zve {

// Applies all assignments, or none and the reason comes back.
std::string modify(ZVE_OBJECT& object, std::string_view assignments);

}  // namespace zve
