#include "dialogs/presentation/wrap_height.h"

#include <algorithm>

#include "painter/object/measures.h"
#include "win32/system.h"

namespace {

constexpr const char* kNone = "None";
constexpr double kCentimetresOfInch = 2.54;

std::string Tenths(int tenths) {
    return std::to_string(tenths / 10) + pzvDecimalSign() + std::to_string(tenths % 10);
}

}  // namespace

bool pzvIsImperial() {
    return GetProfileInt("intl", "iMeasure", 1) == 1;
}

std::vector<std::string> pzvWrapHeights() {
    std::vector<std::string> heights = {kNone};
    for (int tenths = 5; tenths <= 200; tenths += 5) heights.push_back(Tenths(tenths));
    return heights;
}

std::string pzvWrapHeightText(int height) {
    const int shown = pzvIsImperial() ? static_cast<int>(height * 0.3937) : height;
    const int tenths = (shown + 49) / 100;
    return tenths > 0 ? Tenths(tenths) : kNone;
}

int pzvReadWrapHeight(std::string_view text, int former) {
    if (text == pzvWrapHeightText(former)) return former;
    const int typed = pzvReadThousandths(text, PZV_THOUSANDTHCENTIMETRE);
    return std::max(0, pzvIsImperial() ? static_cast<int>(typed * kCentimetresOfInch + 0.05) : typed);
}
