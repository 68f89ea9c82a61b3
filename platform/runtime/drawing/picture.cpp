#include "runtime/drawing/drawing.h"

PictureOwner kxvmPictureLoad(const KXVM_PICTUREREQUEST& request) {
    HBITMAP bitmap = LoadPictureFile(request.file);
    BITMAP size;
    if (!bitmap || !GetBitmapSize(bitmap, &size)) return nullptr;
    PictureOwner picture(new KXVM_PICTURE{bitmap, size.bmWidth, size.bmHeight});
    if (request.width > 0 && request.height > 0) {
        picture->width = request.width;
        picture->height = request.height;
    }
    return picture;
}

void kxvmPictureFree(KXVM_PICTURE* picture) {
    if (!picture) return;
    DeleteObject(picture->bitmap);
    delete picture;
}

void kxvmPictureDrawAt(const KXVM_PICTURE& picture, HDC dc, int x, int y) {
    DrawBitmap(dc, x, y, picture.width, picture.height, picture.bitmap);
}

void kxvmDrawBitmap(HDC dc, HBITMAP bitmap, int x, int y) {
    BITMAP size;
    if (GetBitmapSize(bitmap, &size)) DrawBitmap(dc, x, y, size.bmWidth, size.bmHeight, bitmap);
}
