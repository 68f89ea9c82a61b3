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

QImage Scaled(const QImage& image, QSize size) {
    if (image.isNull() || image.size() == size) return image;
    // Those with a palette would lose what is half transparent.
    return image.convertToFormat(QImage::Format_ARGB32_Premultiplied)
        .scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

PictureOwner MakePicture(const QImage& image, QSize size) {
    if (image.isNull()) return nullptr;
    return PictureOwner(new KXVM_PICTURE{win32::FromQImage(image), size.width(), size.height()});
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
    const std::filesystem::path own = folder;
    for (std::string rest = name; !rest.empty(); rest.erase(0, rest.find('/') + 1)) {
        const std::filesystem::path file = own / rest;
        if (std::error_code unknown; std::filesystem::is_regular_file(file, unknown)) return file.string();
        if (!name.starts_with('/') || rest.find('/') == std::string::npos) break;
    }
    return name;
}

PictureOwner kxvmPictureLoad(const KXVM_PICTUREREQUEST& request) {
    QFile file(QString::fromStdString(request.file));
    QSize size(request.width, request.height);
    if (!CanBeHeld(size) || !Open(file)) return nullptr;
    QImage image = win32::ReadPicture(file, request.keepsShape ? QSize() : size);
    if (size.isEmpty()) return MakePicture(image, image.size());
    if (request.keepsShape) {
        size = image.size().scaled(size, Qt::KeepAspectRatio).expandedTo({1, 1});
        // Drawings are made anew where they would be blurred.
        if (size.width() > image.width() && file.seek(0)) image = win32::ReadPicture(file, size);
    }
    if (!request.isForPaper) return MakePicture(Scaled(image, size), size);
    // A third of the paper's dots keep edges smooth. All of them would be fifty times those of a logo.
    return MakePicture(Scaled(image, image.size().expandedTo(size / 3).boundedTo(size)), size);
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
    const QSize size = own.scaled(field, Qt::KeepAspectRatio);
    const QImage image = Scaled(win32::ReadPicture(buffer, size), size);
    return image.isNull() ? nullptr : MakePicture(Centered(image, field), field);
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
