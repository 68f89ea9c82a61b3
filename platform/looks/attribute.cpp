#include "looks/attribute.h"

#include <algorithm>

namespace looks {

KXDRAW_ATTR::~KXDRAW_ATTR() {
    for (const HGDIOBJ object : {screenObject, printerObject}) {
        if (object) {
            DeleteObject(object);
        }
    }
}

HFONT CreateAttributeFont(const FontLook& look, int dpiY, double scale) {
    // Taller letters than any window shows: measures must not run out of numbers.
    constexpr int tallest = 0x7FFF;
    const auto length = [&](int pixels) {
        return static_cast<int>(std::clamp<double>(pixels * scale, -tallest, tallest));
    };
    const int height = look.height < 0 ? MulDiv(std::max(look.height, -tallest), dpiY, 72) : look.height;
    LOGFONT font;
    font.lfHeight = length(height);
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
