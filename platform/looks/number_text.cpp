#include "looks/number_text.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "win32/text_width.h"

namespace looks {

bool FitsWithCloserDigits(HDC dc, std::string_view text, int width) {
    constexpr double kMost = 1.1;  // of its place: closer digits would touch each other
    constexpr double kGap = 1;     // is free beside the last one
    return GetTextExtent(dc, text).cx <= std::max(kMost * width, width + kGap);
}

bool EndsInDigit(std::string_view text) {
    return !text.empty() && ascii::isDigit(text.back());
}

std::string NumberWithin(HDC dc, const std::string& number, int width) {
    if (FitsWithCloserDigits(dc, number, width)) return number;
    const int signs = std::max(static_cast<int>(width / std::max(GetTextWidth(dc, "#"), 1.0)), 1);
    return std::string(static_cast<std::size_t>(signs), '#');
}

}  // namespace looks
