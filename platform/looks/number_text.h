// What shows of a number that is wider than its place. Where little is missing its digits stand closer; one
// with an exponent, or all the digits that a calculation gives, is rounded. Else it is "###", since cut off
// it would be another number.
#pragma once

#include <string>
#include <string_view>

#include "win32/win32.h"

namespace looks {

// Among the flags of a look's text: it is a number.
constexpr UINT kNumberText = 0x4000;
// Likewise: it is put together of values.
constexpr UINT kComputedText = 0x2000;

bool FitsWithCloserDigits(HDC dc, std::string_view text, int width);
// Half a letter can be read. Half a digit may be another one: an "8" looks like a "6".
bool EndsInDigit(std::string_view text);

// The number as it shows there, in the context's font.
std::string NumberWithin(HDC dc, const std::string& number, int width);

}  // namespace looks
