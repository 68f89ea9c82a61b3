#include "looks/look.h"

namespace looks {

namespace {

void DrawCaption(Canvas& canvas, const Look& look, const RECT& rect) {
    if (look.enabled || canvas.printing()) {
        canvas.useTextColor(kxvmColorTranslate(look.textColor));
        canvas.drawText(look.text, rect, look.textFlags);
        return;
    }
    RECT engraved = rect;
    OffsetRect(&engraved, 2, 2);
    canvas.useTextColor(RGB(255, 255, 255));
    canvas.drawText(look.text, engraved, look.textFlags);
    canvas.useTextColor(GetSysColor(COLOR_GRAYTEXT));
    canvas.drawText(look.text, rect, look.textFlags);
}

}  // namespace

RECT ButtonFace(const Canvas& canvas, const RECT& rect) {
    if (canvas.printing()) return Grown(rect, -DeviceLength(canvas, 2));
    const BorderMargins margins = MarginsOf(canvas, kButtonEdge);
    return {rect.left + margins.left, rect.top + margins.top, rect.right - margins.right,
            rect.bottom - margins.bottom};
}

void DrawButton(Canvas& canvas, const Look& look, const KXVM_PICTURE* picture, const RECT& rect) {
    BorderPlace place{.rect = rect, .background = look.background};
    if (!ShowsWith(canvas, place.rect, kButtonEdge)) return;
    const RECT inner = ButtonFace(canvas, place.rect);
    if (canvas.printing()) DrawBorder(canvas, place, kButtonEdge);
    // The edge lies outside the rectangle on the screen and inside it on paper.
    if (IsOpaque(*look.background) && !(canvas.printing() && picture)) {
        canvas.fill(canvas.printing() ? inner : place.rect,
                    kxvmColorTranslate(look.background->background.color));
    }
    if (picture) kxvmPictureDrawAt(*picture, canvas.dc(), inner.left, inner.top);
    if (!look.enabled && !canvas.printing()) kxvmDrawDisabled(canvas.dc(), inner);
    canvas.useFont(*look.font);
    DrawCaption(canvas, look, inner);
    if (!canvas.printing()) DrawBorder(canvas, place, kButtonEdge);
}

}  // namespace looks
