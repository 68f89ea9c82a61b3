#include "looks/look.h"

namespace looks {

namespace {

// Both ways to retrieve share a picture; the others follow each other. 0: none.
unsigned ActionPicture(int action) {
    if (action == 1 || action == 2) return 200;
    return action >= 3 && action <= 20 ? 198 + static_cast<unsigned>(action) : 0;
}

}  // namespace

PictureOwner LoadPicture(const Look& look, HINSTANCE module, const SIZE& size, bool isForPaper) {
    if (size.cx <= 0 || size.cy <= 0) return nullptr;
    if (look.defaultPicture) {
        const unsigned id = ActionPicture(look.action);
        return id ? kxvmPictureFromModule(module, id, size.cx, size.cy) : nullptr;
    }
    if (look.pictureFile.empty()) return nullptr;
    return kxvmPictureLoad({look.pictureFile, size.cx, size.cy, look.keepsShape, isForPaper});
}

void DrawPicture(Canvas& canvas, const Look& look, const KXVM_PICTURE* picture, const RECT& rect) {
    if (!canvas.printing()) {
        BorderPlace place{.rect = rect};
        DrawBorder(canvas, place, look.border);
    }
    if (picture) {
        const int room = rect.right - rect.left - picture->width;
        const int before = look.textFlags & DT_RIGHT ? room : look.textFlags & DT_CENTER ? room / 2 : 0;
        kxvmPictureDrawAt(*picture, canvas.dc(), rect.left + before, rect.top);
    }
    if (look.invert && !canvas.printing()) InvertRect(canvas.dc(), rect);
}

void DrawEmbedded(Canvas& canvas, const Look& look, const RECT& rect) {
    BorderPlace place{.rect = rect};
    if (!ShowsWith(canvas, rect, look.border)) return;
    DrawBorder(canvas, place, look.border);
    canvas.fill(rect, RGB(255, 255, 255));
    canvas.frame(rect, RGB(0, 0, 0));
    if (look.font && !look.text.empty()) {
        canvas.useFont(*look.font);
        canvas.useTextColor(GetSysColor(COLOR_GRAYTEXT));
        canvas.drawText(look.text, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
    }
}

}  // namespace looks
