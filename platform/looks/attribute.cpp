#include "looks/attribute.h"

#include <algorithm>
#include <cmath>

namespace looks {

HFONT CreateAttributeFont(const FontLook& look, int dpiY, double scale) {
    // Taller letters than any window shows: measures must not run out of numbers.
    constexpr int kTallest = 0x7FFF;
    const auto length = [&](int pixels) {
        return static_cast<int>(std::clamp<double>(pixels * scale, -kTallest, kTallest));
    };
    constexpr int kPointsInInch = 72;
    // Letters are as large as they say, and as wide, on every device.
    const double height =
        look.height < 0 ? look.height * scale * dpiY / kPointsInInch / look.perPoint : look.height * scale;
    LOGFONT font;
    font.lfExactHeight = std::clamp<double>(height, -kTallest, kTallest);
    font.lfHeight = static_cast<int>(std::lround(font.lfExactHeight));
    font.lfWidth = length(look.width);
    font.lfWeight = look.weight;
    font.lfItalic = look.italic;
    font.lfUnderline = look.underline;
    font.lfStrikeOut = look.strikeOut;
    font.lfCharSet = static_cast<BYTE>(look.charSet);
    font.lfPitchAndFamily = look.pitchAndFamily;
    font.lfFaceName = look.face;
    font.lfEscapement = font.lfOrientation = look.escapement;
    return kxvmFontCreate(font);
}

}  // namespace looks
