#include <QImageReader>
#include <algorithm>

#include "win32/core/qt_values.h"
#include "win32/gdi/device_context.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/gdi/raster_canvas.h"

using namespace win32;

namespace win32 {

QImage ToQImage(HBITMAP bitmap) {
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    return raster ? (*raster)->view().copy() : QImage();
}

HBITMAP FromQImage(const QImage& image) {
    if (image.isNull()) return nullptr;
    const QImage pixels = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    auto raster = std::make_shared<Raster>(pixels.width(), pixels.height());
    for (int y = 0; y < pixels.height(); ++y)
        std::copy_n(reinterpret_cast<const std::uint32_t*>(pixels.constScanLine(y)), pixels.width(),
                    raster->row(y));
    return static_cast<HBITMAP>(AddObject(std::move(raster)));
}

ImageContext::ImageContext(const QSize& size)
    : dc_(CreateCompatibleDC(nullptr)),
      bitmap_(CreateCompatibleBitmap(nullptr, size.width(), size.height())) {
    SelectObject(dc_, bitmap_);
}
ImageContext::~ImageContext() {
    DeleteDC(dc_);
    DeleteObject(bitmap_);
}
QImage ImageContext::image() const {
    return ToQImage(bitmap_);
}

}  // namespace win32

HBITMAP CreateCompatibleBitmap(HDC, int width, int height) {
    if (width <= 0 || height <= 0 || std::int64_t{width} * height > Raster::kMostPixels) return nullptr;
    return static_cast<HBITMAP>(AddObject(std::make_shared<Raster>(width, height, 0xFF000000)));
}

bool GetBitmapSize(HBITMAP bitmap, BITMAP* description) {
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    if (raster) *description = {(*raster)->width(), (*raster)->height(), 32};
    return raster != nullptr;
}

bool BitBlt(HDC target, int x, int y, int width, int height, HDC source, int xSource, int ySource,
            DWORD operation) {
    if (operation == PATCOPY || operation == PATINVERT || operation == DSTINVERT)
        return PatBlt(target, x, y, width, height, operation);
    DeviceContext* to = FindContext(target);
    DeviceContext* from = FindContext(source);
    const Raster* pixels = from ? from->canvas->raster() : nullptr;
    if (!to || !pixels) return false;
    to->canvas->copy(to->toDevice(x, y, x + width, y + height), *pixels, from->toDevice({xSource, ySource}),
                     operation);
    return true;
}

bool StretchBlt(HDC target, int x, int y, int width, int height, HDC source, int xSource, int ySource,
                int sourceWidth, int sourceHeight, DWORD operation) {
    if (width == sourceWidth && height == sourceHeight)
        return BitBlt(target, x, y, width, height, source, xSource, ySource, operation);
    DeviceContext* to = FindContext(target);
    DeviceContext* from = FindContext(source);
    const Raster* pixels = from ? from->canvas->raster() : nullptr;
    if (!to || !pixels || width <= 0 || height <= 0 || sourceWidth <= 0 || sourceHeight <= 0) return false;
    const POINT corner = from->toDevice({xSource, ySource});
    const QImage part = pixels->view().copy(corner.x, corner.y, sourceWidth, sourceHeight);
    const HBITMAP stretched =
        FromQImage(part.scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    const RasterPointer* raster = FindObject<RasterPointer>(stretched);
    if (!raster) return false;
    to->canvas->copy(to->toDevice(x, y, x + width, y + height), **raster, {0, 0}, operation);
    return DeleteObject(stretched);
}

bool DrawBitmap(HDC dc, int x, int y, int width, int height, HBITMAP bitmap) {
    DeviceContext* context = FindContext(dc);
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    if (!context || !raster || width <= 0 || height <= 0) return false;
    context->canvas->picture(context->toDevice(x, y, x + width, y + height), **raster);
    return true;
}

HBITMAP LoadPictureFile(std::string_view path) {
    QImageReader reader(ToQString(path));
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    return FromQImage(reader.read());
}

HBITMAP LoadPictureData(std::string_view bytes) {
    return FromQImage(QImage::fromData(QByteArrayView(bytes.data(), static_cast<qsizetype>(bytes.size()))));
}

bool SavePictureFile(HBITMAP bitmap, std::string_view path) {
    const QImage image = ToQImage(bitmap);
    return !image.isNull() && image.save(ToQString(path));
}
