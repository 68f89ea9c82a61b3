#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QImageReader>
#include <algorithm>

#include "win32/core/qt_values.h"
#include "win32/gdi/device_context.h"
#include "win32/gdi/qt_bridge.h"

using namespace win32;

namespace win32 {

QImage ToQImage(HBITMAP bitmap) {
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    if (!raster) return {};
    QImage image = (*raster)->view().copy();
    image.setDevicePixelRatio((*raster)->scale().factor);
    return image;
}

namespace {

void CopyRows(const QImage& image, Raster& raster) {
    const QImage pixels = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    const int width = std::min(pixels.width(), raster.width());
    for (int y = 0; y < std::min(pixels.height(), raster.height()); ++y)
        std::copy_n(reinterpret_cast<const std::uint32_t*>(pixels.constScanLine(y)), width, raster.row(y));
}

bool StretchCopy(DeviceContext& to, const RECT& target, const Raster& source, const RECT& part,
                 DWORD operation) {
    if (IsRectEmpty(target) || IsRectEmpty(part)) return false;
    const PixelScale from = source.scale();
    const QRect pixels =
        ToQRect({from.at(part.left), from.at(part.top), from.at(part.right), from.at(part.bottom)});
    Raster stretched(target.right - target.left, target.bottom - target.top, 0xFFFFFFFF, to.canvas->scale());
    CopyRows(source.view().copy(pixels).scaled(stretched.width(), stretched.height(), Qt::IgnoreAspectRatio,
                                               Qt::SmoothTransformation),
             stretched);
    to.canvas->copy(target, stretched, {0, 0}, operation);
    return true;
}

}  // namespace

HBITMAP FromQImage(const QImage& image) {
    if (image.isNull()) return nullptr;
    auto raster = std::make_shared<Raster>(image.width(), image.height());
    CopyRows(image, *raster);
    return static_cast<HBITMAP>(AddObject(std::move(raster)));
}

ImageContext::ImageContext(const QSize& size, double scale) : dc_(CreateCompatibleDC(nullptr)) {
    auto raster = std::make_shared<Raster>(size.width(), size.height(), 0xFF000000, PixelScale{scale});
    bitmap_ = static_cast<HBITMAP>(AddObject(std::move(raster)));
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

HBITMAP CreateCompatibleBitmap(HDC dc, int width, int height) {
    const DeviceContext* context = FindContext(dc);
    const PixelScale scale = context ? context->canvas->scale() : PixelScale();
    if (width <= 0 || height <= 0 ||
        static_cast<double>(width) * height * scale.factor * scale.factor > Raster::kMostPixels)
        return nullptr;
    return static_cast<HBITMAP>(AddObject(std::make_shared<Raster>(width, height, 0xFF000000, scale)));
}

bool GetBitmapSize(HBITMAP bitmap, BITMAP* description) {
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    if (raster) *description = {(*raster)->size().cx, (*raster)->size().cy, 32};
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
    if (pixels->scale() != to->canvas->scale())
        return StretchCopy(*to, {x, y, x + width, y + height}, *pixels,
                           {xSource, ySource, xSource + width, ySource + height}, operation);
    to->canvas->copy(OrderedRect({x, y, x + width, y + height}), *pixels, {xSource, ySource}, operation);
    return true;
}

bool DrawBitmap(HDC dc, int x, int y, int width, int height, HBITMAP bitmap) {
    DeviceContext* context = FindContext(dc);
    const RasterPointer* raster = FindObject<RasterPointer>(bitmap);
    if (!context || !raster || width <= 0 || height <= 0) return false;
    context->canvas->picture({x, y, x + width, y + height}, *raster);
    return true;
}

HBITMAP LoadPictureFile(std::string_view path) {
    QFile file(ToQString(path));
    // A pipe would never end.
    const bool opened = QFileInfo(file).isFile() && file.open(QIODevice::ReadOnly);
    return opened ? FromQImage(win32::ReadPicture(file)) : nullptr;
}

HBITMAP LoadPictureData(std::string_view bytes) {
    return FromQImage(win32::ReadPicture(bytes));
}

bool SavePictureFile(HBITMAP bitmap, std::string_view path) {
    const QImage image = ToQImage(bitmap);
    return !image.isNull() && image.save(ToQString(path));
}
