// Pictures and buttons. Their pictures are loaded when they are first drawn.
#include <algorithm>

#include "surface/painting.h"
#include "surface/painting/gobs.h"

namespace surface {

namespace {

// Hands the gob's picture to the function: kept by the gob for the screen, gone after it was drawn for paper.
template <class Drawing>
void WithPicture(const Canvas& canvas, KXDRAW_GOB& gob, const RECT& rect, const Drawing& draw) {
    const SIZE size{rect.right - rect.left, rect.bottom - rect.top};
    if (canvas.printing()) {
        // Paper shows what the user chose; the actions' own pictures are for the screen.
        draw((gob.defaultPicture ? nullptr : LoadPicture(gob, SurfaceModule(), size, true)).get());
        return;
    }
    if (!gob.picture) gob.picture = LoadPicture(gob, SurfaceModule(), size);
    draw(gob.picture.get());
}

// Whether the text fits without a broken word.
bool Holds(const Canvas& canvas, const RECT& rect, std::string_view text, UINT format) {
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view word = rest.substr(0, rest.find(' '));
        if (GetTextExtent(canvas.dc(), word).cx > rect.right - rect.left) return false;
        rest.remove_prefix(std::min(word.size() + 1, rest.size()));
    }
    RECT needed{0, 0, rect.right - rect.left, 0};
    DrawText(canvas.dc(), text, &needed, format | DT_CALCRECT);
    return needed.bottom <= rect.bottom - rect.top;
}

void DrawTextsOf(Canvas& canvas, const KXDRAW_GOB& gob, const RECT& rect) {
    constexpr UINT kFormat = DT_WORDBREAK | DT_NOPREFIX;
    canvas.frame(rect, GuideColor(canvas.view()));
    canvas.useFont(*gob.font);
    canvas.useTextColor(GetSysColor(COLOR_GRAYTEXT));
    const auto whole = std::ranges::find_if(
        gob.items, [&](const std::string& text) { return Holds(canvas, rect, text, kFormat); });
    canvas.drawText(whole == gob.items.end() ? gob.items.back() : *whole, rect, kFormat);
}

}  // namespace

void DrawPicture(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (ShowsWith(canvas, rect, gob.border)) {
        WithPicture(canvas, gob, rect, [&](const KXVM_PICTURE* picture) {
            if (!picture && !gob.items.empty()) DrawTextsOf(canvas, gob, rect);
            looks::DrawPicture(canvas, gob, picture, rect);
        });
    }
}

void DrawButton(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (ShowsWith(canvas, rect, kButtonEdge)) {
        WithPicture(canvas, gob, ButtonFace(canvas, rect),
                    [&](const KXVM_PICTURE* picture) { looks::DrawButton(canvas, gob, picture, rect); });
    }
}

}  // namespace surface
