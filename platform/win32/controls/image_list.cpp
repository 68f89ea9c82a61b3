#include "win32/controls/image_list.h"

#include <algorithm>

#include "win32/core/handle_table.h"
#include "win32/gdi/qt_bridge.h"

using namespace win32;

namespace {

HandleTable<HIMAGELIST, ImageList>& Lists() {
    static HandleTable<HIMAGELIST, ImageList> lists;
    return lists;
}

int AddStrip(HIMAGELIST handle, const QImage& strip) {
    ImageList* list = Lists().find(handle);
    if (!list || strip.isNull()) return -1;
    const int first = static_cast<int>(list->images.size());
    const int count = std::max(strip.width() / list->size.width(), 1);
    for (int i = 0; i < count; ++i)
        list->images.push_back(strip.copy(QRect(QPoint(i * list->size.width(), 0), list->size)));
    return first;
}

}  // namespace

const ImageList* win32::FindImageList(HIMAGELIST list) {
    return Lists().find(list);
}

QImage win32::ImageOf(HIMAGELIST list, int index) {
    const ImageList* found = FindImageList(list);
    const bool exists = found && index >= 0 && index < static_cast<int>(found->images.size());
    return exists ? found->images[static_cast<std::size_t>(index)] : QImage();
}

QIcon win32::ItemIcon(const QImage& image) {
    const QPixmap picture = QPixmap::fromImage(image);
    QIcon icon(picture);
    icon.addPixmap(picture, QIcon::Selected);
    return icon;
}

HIMAGELIST ImageList_Create(int width, int height, UINT, int, int) {
    if (width <= 0 || height <= 0) return nullptr;
    return Lists().add(std::make_unique<ImageList>(ImageList{QSize(width, height), {}}));
}

bool ImageList_Destroy(HIMAGELIST list) {
    return Lists().take(list) != nullptr;
}

int ImageList_GetImageCount(HIMAGELIST list) {
    const ImageList* found = FindImageList(list);
    return found ? static_cast<int>(found->images.size()) : 0;
}

bool ImageList_GetIconSize(HIMAGELIST list, int* width, int* height) {
    const ImageList* found = FindImageList(list);
    if (!found) return false;
    *width = found->size.width();
    *height = found->size.height();
    return true;
}

int ImageList_Add(HIMAGELIST list, HBITMAP bitmap) {
    return AddStrip(list, ToQImage(bitmap));
}

int ImageList_AddMasked(HIMAGELIST list, HBITMAP bitmap, COLORREF transparent) {
    QImage image = ToQImage(bitmap).convertToFormat(QImage::Format_ARGB32);
    const QRgb masked = ToQColor(transparent).rgb();
    for (int y = 0; y < image.height(); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
        std::replace(pixels, pixels + image.width(), masked, QRgb{0});
    }
    return AddStrip(list, image);
}

int ImageList_AddIcon(HIMAGELIST list, HICON icon) {
    const ImageList* found = FindImageList(list);
    const QImage image = ToQImage(icon);
    if (!found || image.isNull()) return -1;
    return AddStrip(list, image.scaled(found->size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}

bool ImageList_Remove(HIMAGELIST handle, int index) {
    ImageList* list = Lists().find(handle);
    if (!list || index < -1 || index >= ImageList_GetImageCount(handle)) return false;
    if (index == -1)
        list->images.clear();
    else
        list->images.erase(list->images.begin() + index);
    return true;
}

bool ImageList_Draw(HIMAGELIST list, int index, HDC dc, int x, int y, UINT) {
    const HBITMAP bitmap = FromQImage(ImageOf(list, index));
    BITMAP size;
    if (!GetBitmapSize(bitmap, &size)) return false;
    const bool drawn = DrawBitmap(dc, x, y, size.bmWidth, size.bmHeight, bitmap);
    DeleteObject(bitmap);
    return drawn;
}
