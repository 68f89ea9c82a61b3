#pragma once

#include <string>
#include <string_view>

struct ZVE_OBJECT;

namespace zve {

// Applies assignments such as "name.x='10' #2.visible=0": all of them, or none and the reason comes back.
std::string modify(ZVE_OBJECT& object, std::string_view assignments);

}  // namespace zve
