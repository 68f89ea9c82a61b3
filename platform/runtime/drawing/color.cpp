#include <charconv>

#include "runtime/drawing/drawing.h"
#include "runtime/preferences/preferences.h"

namespace {

struct Marker {
    DWORD bit;
    int systemColor;
};
constexpr Marker kMarkers[] = {
    {COLORNUMBER_WINDOW, COLOR_WINDOW},
    {COLORNUMBER_WINDOWTEXT, COLOR_WINDOWTEXT},
    {COLORNUMBER_APPWORKSPACE, COLOR_APPWORKSPACE},
    {COLORNUMBER_BTNFACE, COLOR_BTNFACE},
};

// Links have numbers like system colours, but the system has no colours for them.
constexpr unsigned kFirstLinkColor = 0x80;
constexpr COLORREF kLinkColors[] = {RGB(0, 0, 255), RGB(255, 0, 0), RGB(255, 0, 0), RGB(128, 0, 128)};

COLORREF SystemColor(unsigned index) {
    if (index >= kFirstLinkColor && index < kFirstLinkColor + std::size(kLinkColors))
        return kLinkColors[index - kFirstLinkColor];
    return GetSysColor(static_cast<int>(index));
}

std::string CustomColorKey(int index) {
    return "color" + std::to_string(index + 1);
}

}  // namespace

COLORREF kxvmColorTranslate(DWORD colorNumber) {
    if (!(colorNumber & COLORNUMBER_TRANSPARENT)) {
        for (const Marker& marker : kMarkers)
            if (colorNumber & marker.bit) return GetSysColor(marker.systemColor);
        if (colorNumber & COLORNUMBER_SYSTEM) return SystemColor(colorNumber & 0xFFFF);
    }
    return colorNumber & 0xFFFFFF;
}

COLORREF kxvmGetCustomColor(int index) {
    constexpr COLORREF kWhite = 0xFFFFFF;
    std::string text = kxvmProfileReadString("colors", CustomColorKey(index), "");
    COLORREF color = kWhite;
    std::from_chars(text.data(), text.data() + text.size(), color);
    return color & 0xFFFFFF;
}

void kxvmSetCustomColor(int index, COLORREF color) {
    kxvmProfileSetString("colors", CustomColorKey(index), std::to_string(color & 0xFFFFFF));
}
