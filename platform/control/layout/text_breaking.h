// Measures texts as they are laid out: unzoomed, whatever the window's zoom.
#pragma once

#include <unordered_map>

#include "looks/looks.h"
#include "win32/owned.h"

namespace control {

class TextBreaker {
  public:
    explicit TextBreaker(int dpiY) : dpiY_(dpiY) {}

    // The size of the look's text, broken into lines of that width.
    SIZE textSize(HDC dc, const looks::Look& look, int width);
    int lineHeight(HDC dc, const looks::Look& look);
    // Breaks the look's text here and now, so that paper and preview have the same lines.
    void breakText(HDC dc, looks::Look& look, const RECT& rect);

  private:
    HFONT fontOf(const looks::KXDRAW_ATTR& font);

    int dpiY_;
    std::unordered_map<const looks::KXDRAW_ATTR*, win32::Owned<HFONT>> fonts_;
};

}  // namespace control
