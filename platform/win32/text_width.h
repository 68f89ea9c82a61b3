// The width of a text before it is rounded to pixels, for layouts that count finer.
#pragma once

#include "win32/gdi.h"

double GetTextWidth(HDC dc, std::string_view text);
