#include "looks/number_text.h"

#include <algorithm>

namespace looks {

std::string NumberWithin(HDC dc, const std::string& number, int width) {
    const SIZE size = GetTextExtent(dc, number);
    if (size.cx <= width + size.cy / 4) return number;
    const int signs = std::max(width / std::max<int>(GetTextExtent(dc, "#").cx, 1), 1);
    return std::string(static_cast<std::size_t>(signs), '#');
}

}  // namespace looks
