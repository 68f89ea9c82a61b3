#include "control/layout/ruler.h"

namespace control {

Ruler::~Ruler() {
    for (const auto& [attribute, font] : fonts_) DeleteObject(font);
}

HFONT Ruler::fontOf(const looks::KXDRAW_ATTR& font) {
    HFONT& made = fonts_[&font];
    if (!made) made = looks::CreateAttributeFont(font.font, dpiY_, 1);
    return made;
}

SIZE Ruler::textSize(HDC dc, const looks::Look& look, int width) {
    const HFONT before = SelectObject(dc, fontOf(*look.font));
    RECT rect{0, 0, width, 0};
    DrawText(dc, look.text, &rect, (look.textFlags & ~looks::kJustifiedText) | DT_CALCRECT);
    SelectObject(dc, before);
    return {rect.right - rect.left, rect.bottom - rect.top};
}

}  // namespace control
