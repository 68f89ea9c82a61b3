#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QPainter>

#include <filesystem>

#include "runtime/drawing/drawing.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/gdi/raster.h"

namespace {

// Larger ones would take all memory.
bool CanBeHeld(QSize size) {
    return qint64{size.width()} * size.height() <= win32::Raster::kMostPixels;
}

// A pipe would never end.
bool Open(QFile& file) {
    return QFileInfo(file).isFile() && file.open(QIODevice::ReadOnly);
}

// An empty size: the picture's own.
QImage ReadImage(QIODevice& source, QSize size) {
    if (!CanBeHeld(size)) return {};
    const QImage image = win32::ReadPicture(source, size);
    if (image.isNull() || size.isEmpty() || image.size() == size) return image;
    return image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

PictureOwner MakePicture(const QImage& image) {
    if (image.isNull()) return nullptr;
    return PictureOwner(new KXVM_PICTURE{win32::FromQImage(image), image.width(), image.height()});
}

QImage Centered(const QImage& image, QSize size) {
    QImage field(size, QImage::Format_ARGB32_Premultiplied);
    field.fill(Qt::transparent);
    QPainter(&field).drawImage((size.width() - image.width()) / 2, (size.height() - image.height()) / 2,
                               image);
    return field;
}

}  // namespace

std::string kxvmPictureBeside(const std::string& folder, const std::string& name) {
    const std::filesystem::path path = std::filesystem::path(folder) / name;
    std::error_code unknown;
    return !name.empty() && std::filesystem::is_regular_file(path, unknown) ? path.string() : name;
}

PictureOwner kxvmPictureLoad(const KXVM_PICTUREREQUEST& request) {
    QFile file(QString::fromStdString(request.file));
    return Open(file) ? MakePicture(ReadImage(file, QSize(request.width, request.height))) : nullptr;
}

bool kxvmPictureIsThere(const std::string& path) {
    QFile file(QString::fromStdString(path));
    return Open(file) && win32::HoldsPicture(file);
}

PictureOwner kxvmPictureFromModule(HINSTANCE module, unsigned id, int width, int height) {
    const PictureResource* resource = module ? module->bitmap(id) : nullptr;
    const QSize field(width, height);
    if (!resource || field.isEmpty() || !CanBeHeld(field)) return nullptr;
    QByteArray bytes(resource->data.data(), static_cast<qsizetype>(resource->data.size()));
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::ReadOnly);
    const QSize own(resource->width, resource->height);
    const QImage image = ReadImage(buffer, own.scaled(field, Qt::KeepAspectRatio));
    return image.isNull() ? nullptr : MakePicture(Centered(image, field));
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
