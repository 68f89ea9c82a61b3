// What the program draws, text by text: on windows as on paper.
#pragma once

#include <dlfcn.h>

#include <functional>
#include <string_view>

#include "win32/gdi.h"

inline std::function<void(HDC dc, const RECT& place, std::string_view text)> heardText;

// They stand before those of the library, which do the work.
int DrawText(HDC dc, std::string_view text, RECT* rect, UINT format) {
    static const auto next = reinterpret_cast<decltype(&DrawText)>(dlsym(
        RTLD_NEXT, "_Z8DrawTextP19DeviceContextHandleSt17basic_string_viewIcSt11char_traitsIcEEP4RECTj"));
    if (heardText && !(format & DT_CALCRECT)) heardText(dc, *rect, text);
    return next(dc, text, rect, format);
}
void DrawSpreadLine(HDC dc, std::string_view line, const RECT& rect) {
    static const auto next = reinterpret_cast<decltype(&DrawSpreadLine)>(
        dlsym(RTLD_NEXT,
              "_Z14DrawSpreadLineP19DeviceContextHandleSt17basic_string_viewIcSt11char_traitsIcEERK4RECT"));
    if (heardText) heardText(dc, rect, line);
    next(dc, line, rect);
}
bool TextOut(HDC dc, int x, int y, std::string_view text) {
    static const auto next = reinterpret_cast<decltype(&TextOut)>(
        dlsym(RTLD_NEXT, "_Z7TextOutP19DeviceContextHandleiiSt17basic_string_viewIcSt11char_traitsIcEE"));
    if (heardText) heardText(dc, {x, y, x, y}, text);
    return next(dc, x, y, text);
}
