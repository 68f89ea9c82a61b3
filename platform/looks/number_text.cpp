#include "looks/number_text.h"

#include <algorithm>

#include "win32/text_width.h"

namespace looks {

std::string NumberWithin(HDC dc, const std::string& number, int width) {
    constexpr double kMost = 1.1;  // of its place: closer digits would touch each other
    if (GetTextExtent(dc, number).cx <= kMost * width) return number;
    const int signs = std::max(static_cast<int>(width / std::max(GetTextWidth(dc, "#"), 1.0)), 1);
    return std::string(static_cast<std::size_t>(signs), '#');
}

}  // namespace looks
