// What shows of a text that has no room. People know their headings; what comes with the rows must not look
// whole where it isn't. With DT_END_ELLIPSIS among its flags it ends in a sign.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "win32/win32.h"

namespace looks {

// What shows of a line, in the context's font: the outermost letter may stand out by half of it. A computed
// text ends before a number that would lose digits, or has signs for it where it has no words.
std::string LineWithin(HDC dc, std::string line, int width, UINT textFlags);

// The lines that show of a text. Of a justified one those that end a paragraph end with "\n".
std::vector<std::string> LinesWithin(HDC dc, std::string_view text, const SIZE& place, UINT textFlags);

// Of a text of millions most could never be seen.
std::string_view WhatCanShow(std::string_view text, const SIZE& place);

}  // namespace looks
