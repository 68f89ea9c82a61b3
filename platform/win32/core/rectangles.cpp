#include <algorithm>
#include <cstdint>

#include "win32/types.h"

RECT OrderedRect(const RECT& rect) {
    return {std::min(rect.left, rect.right), std::min(rect.top, rect.bottom), std::max(rect.left, rect.right),
            std::max(rect.top, rect.bottom)};
}

bool IntersectRect(RECT* common, const RECT& a, const RECT& b) {
    const RECT both{std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
                    std::min(a.bottom, b.bottom)};
    const bool meets = !IsRectEmpty(both);
    *common = meets ? both : RECT{};
    return meets;
}

bool UnionRect(RECT* both, const RECT& a, const RECT& b) {
    if (IsRectEmpty(a) || IsRectEmpty(b)) {
        const RECT other = IsRectEmpty(a) ? b : a;
        *both = IsRectEmpty(other) ? RECT{} : other;
    } else {
        *both = {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
                 std::max(a.bottom, b.bottom)};
    }
    return !IsRectEmpty(*both);
}

int MulDiv(int number, int numerator, int denominator) {
    if (denominator == 0) return -1;
    const std::int64_t product = std::int64_t{number} * numerator;
    const std::int64_t divisor = denominator;
    const std::int64_t half = std::abs(divisor) / 2;
    const std::int64_t rounded = (product + ((product < 0) ? -half : half)) / divisor;
    const bool fits = rounded >= INT32_MIN && rounded <= INT32_MAX;
    return fits ? static_cast<int>(rounded) : -1;
}
