#include "control/layout/text_breaking.h"

#include "looks/cut_text.h"
#include "looks/number_text.h"

namespace control {

HFONT TextBreaker::fontOf(const looks::KXDRAW_ATTR& font) {
    win32::Owned<HFONT>& made = fonts_[&font];
    if (!made) made = win32::Owned(looks::CreateAttributeFont(font.font, dpiY_, 1));
    return made;
}

SIZE TextBreaker::textSize(HDC dc, const looks::Look& look, int width) {
    const HFONT before = SelectObject(dc, fontOf(*look.font));
    RECT rect{0, 0, width, 0};
    DrawText(dc, look.text, &rect, (look.textFlags & ~looks::kJustifiedText) | DT_CALCRECT);
    SelectObject(dc, before);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

int TextBreaker::lineHeight(HDC dc, const looks::Look& look) {
    const win32::Selected font(dc, fontOf(*look.font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    return metrics.tmHeight;
}

void TextBreaker::breakText(HDC dc, looks::Look& look, const RECT& rect) {
    // Rich texts come with their lines.
    if (look.font->font.escapement || !look.lines.empty()) return;
    const win32::Selected font(dc, fontOf(*look.font));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    look.lineHeight = metrics.tmHeight;
    const SIZE place{rect.right - rect.left, rect.bottom - rect.top};
    if (look.textFlags & looks::kNumberText)
        look.lines = {looks::NumberWithin(dc, look.text, place.cx)};
    else
        look.lines = looks::LinesWithin(dc, look.text, place, look.textFlags);
}

}  // namespace control
