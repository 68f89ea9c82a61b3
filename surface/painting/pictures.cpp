// Pictures and buttons. Their pictures are loaded when they are first drawn.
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
        draw((gob.defaultPicture ? nullptr : LoadPicture(gob, SurfaceModule(), size)).get());
        return;
    }
    if (!gob.picture) gob.picture = LoadPicture(gob, SurfaceModule(), size);
    draw(gob.picture.get());
}

}  // namespace

void DrawPicture(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (ShowsWith(canvas, rect, gob.border)) {
        WithPicture(canvas, gob, rect,
                    [&](const KXVM_PICTURE* picture) { looks::DrawPicture(canvas, gob, picture, rect); });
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
