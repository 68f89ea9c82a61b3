#include "surface/painting/pictures.h"

#include "surface/painting.h"
#include "surface/painting/gobs.h"

namespace surface {

namespace {

// Both ways to retrieve share a picture; the others follow each other. 0: none.
unsigned actionPicture(int action) {
    if (action == 1 || action == 2) {
        return 200;
    }
    return action >= 3 && action <= 20 ? 198 + static_cast<unsigned>(action) : 0;
}

PictureOwner loadPicture(const KXDRAW_GOB& gob, const SIZE& size) {
    if (gob.defaultPicture) {
        const unsigned id = actionPicture(gob.action);
        return id ? kxvmPictureFromModule(SurfaceModule(), id, size.cx, size.cy) : nullptr;
    }
    return gob.pictureFile.empty() ? nullptr : kxvmPictureLoad({gob.pictureFile, size.cx, size.cy});
}

}  // namespace

DevicePicture PictureOf(const Canvas& canvas, KXDRAW_GOB& gob, const RECT& rect) {
    const SIZE size{rect.right - rect.left, rect.bottom - rect.top};
    if (size.cx <= 0 || size.cy <= 0) {
        return {};
    }
    if (canvas.printing()) {
        // Paper shows what the user chose; the actions' own pictures are for the screen.
        return gob.defaultPicture ? DevicePicture() : DevicePicture(loadPicture(gob, size));
    }
    if (!gob.picture) {
        gob.picture = loadPicture(gob, size);
    }
    return DevicePicture(gob.picture.get());
}

void DrawPicture(Canvas& canvas, KXDRAW_GOB& gob) {
    BorderPlace place{.rect = DeviceRect(canvas, gob)};
    if (!ShowsWith(canvas, place.rect, gob.border)) {
        return;
    }
    if (!canvas.printing()) {
        DrawBorder(canvas, place, gob.border);
    }
    if (const DevicePicture picture = PictureOf(canvas, gob, place.rect)) {
        kxvmPictureDrawAt(*picture, canvas.dc(), place.rect.left, place.rect.top);
    }
    if (gob.invert && !canvas.printing()) {
        InvertRect(canvas.dc(), place.rect);
    }
}

}  // namespace surface
