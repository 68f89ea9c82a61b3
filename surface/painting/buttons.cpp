#include "surface/painting/gobs.h"
#include "surface/painting/pictures.h"

namespace surface {

namespace {

RECT innerArea(const Canvas& canvas, const RECT& rect) {
    if (canvas.printing()) {
        return Grown(rect, -DeviceLength(canvas, 2));
    }
    const BorderMargins margins = MarginsOf(canvas, kButtonEdge);
    return {rect.left + margins.left, rect.top + margins.top, rect.right - margins.right,
            rect.bottom - margins.bottom};
}

void drawCaption(Canvas& canvas, const KXDRAW_GOB& gob, RECT rect) {
    if (gob.enabled || canvas.printing()) {
        canvas.useTextColor(kxvmColorTranslate(gob.textColor));
        canvas.drawText(gob.text, rect, gob.textFlags);
        return;
    }
    RECT engraved = rect;
    OffsetRect(&engraved, 2, 2);
    canvas.useTextColor(RGB(255, 255, 255));
    canvas.drawText(gob.text, engraved, gob.textFlags);
    canvas.useTextColor(GetSysColor(COLOR_GRAYTEXT));
    canvas.drawText(gob.text, rect, gob.textFlags);
}

}  // namespace

void DrawButton(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob), .background = gob.background};
    if (!ShowsWith(canvas, place.rect, kButtonEdge)) {
        return;
    }
    const RECT inner = innerArea(canvas, place.rect);
    const DevicePicture picture = PictureOf(canvas, gob, inner);
    if (canvas.printing()) {
        DrawBorder(canvas, place, kButtonEdge);
    }
    // The edge lies outside the rectangle on the screen and inside it on paper.
    if (IsOpaque(*gob.background) && !(canvas.printing() && picture)) {
        canvas.fill(canvas.printing() ? inner : place.rect,
                    kxvmColorTranslate(gob.background->background.color));
    }
    if (picture) {
        kxvmPictureDrawAt(*picture, canvas.dc(), inner.left, inner.top);
    }
    if (!gob.enabled && !canvas.printing()) {
        kxvmDrawDisabled(canvas.dc(), inner);
    }
    canvas.useFont(*gob.font);
    drawCaption(canvas, gob, inner);
    if (!canvas.printing()) {
        DrawBorder(canvas, place, kButtonEdge);
    }
}

}  // namespace surface
