// What shows of a number that is wider than its place. Where little is missing its digits stand closer; else
// it is "###", since cut off it would be another number.
#pragma once

#include <string>

#include "win32/win32.h"

namespace looks {

// Among the flags of a look's text: it is a number.
constexpr UINT kNumberText = 0x4000;
// Likewise: it is put together of values.
constexpr UINT kComputedText = 0x2000;

// The number as it shows there, in the context's font.
std::string NumberWithin(HDC dc, const std::string& number, int width);

}  // namespace looks
