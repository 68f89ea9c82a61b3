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

// Screens may have more dots to the pixel.
QSize DotsOf(const ImageList& list, const QImage& image) {
    return (QSizeF(list.size) * image.devicePixelRatio()).toSize();
}

int AddStrip(HIMAGELIST handle, const QImage& strip) {
    ImageList* list = Lists().find(handle);
    if (!list || strip.isNull()) return -1;
    const int first = static_cast<int>(list->images.size());
    const QSize dots = DotsOf(*list, strip);
    const int count = std::max(strip.width() / dots.width(), 1);
    for (int i = 0; i < count; ++i)
        list->images.push_back(strip.copy(QRect(QPoint(i * dots.width(), 0), dots)));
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

namespace {

// Its lines stand out against its own light parts.
bool HasLightParts(const QImage& image) {
    int drawn = 0, light = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const QColor color = image.pixelColor(x, y);
            if (color.alphaF() < 0.5) continue;
            ++drawn;
            light += color.lightnessF() > 0.85;
        }
    return light * 4 > drawn;
}

// Dark lines are drawn for a light ground; that of a selected item is dark. What is light shows on both.
QImage OnDarkGround(QImage image) {
    const bool bringsItsGround = qAlpha(image.pixel(0, 0)) != 0;
    if (bringsItsGround) return image;
    const float least = HasLightParts(image) ? 0 : 0.8F;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const QColor color = image.pixelColor(x, y);
            const float lightness = std::max({color.lightnessF(), 1 - color.lightnessF(), least});
            image.setPixelColor(
                x, y, QColor::fromHslF(color.hslHueF(), color.hslSaturationF(), lightness, color.alphaF()));
        }
    return image;
}

}  // namespace

QIcon win32::ItemIcon(const QImage& image) {
    QIcon icon(QPixmap::fromImage(image));
    icon.addPixmap(QPixmap::fromImage(OnDarkGround(image)), QIcon::Selected);
    return icon;
}

HIMAGELIST ImageList_Create(int width, int height, UINT, int, int) {
    if (width <= 0 || height <= 0) return nullptr;
    return Lists().add(std::make_unique<ImageList>(ImageList{QSize(width, height), {}}));
}

bool ImageList_Destroy(HIMAGELIST list) {
    return Lists().take(list) != nullptr;
}

int ImageList_Add(HIMAGELIST list, HBITMAP bitmap) {
    return AddStrip(list, ToQImage(bitmap));
}

int ImageList_AddIcon(HIMAGELIST list, HICON icon) {
    const ImageList* found = FindImageList(list);
    const QImage image = ToQImage(icon);
    if (!found || image.isNull()) return -1;
    return AddStrip(list,
                    image.scaled(DotsOf(*found, image), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
}
