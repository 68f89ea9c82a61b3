#pragma once

#include "win32/win32.h"

namespace looks {

// Among the flags of a look's text: it is a number. Cut off it would be another one, so a place that is too
// narrow is filled with signs.
constexpr UINT kNumberText = 0x4000;

}  // namespace looks
