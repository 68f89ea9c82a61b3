// How wide texts are, for those who lay them out by themselves.
#pragma once

#include "win32/gdi.h"

double GetTextWidth(HDC dc, std::string_view text);  // before it is rounded to pixels

namespace win32 {
constexpr int kTabStop = 8;  // average characters
}
