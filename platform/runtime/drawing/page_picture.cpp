#include "runtime/drawing/page_picture.h"

#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QMimeDatabase>

#include "runtime/drawing/drawing.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/metafile/metafile.h"

namespace {

constexpr int kDense = 2;  // as many dots as good screens have

QString KindOf(const QByteArray& picture) {
    return QMimeDatabase().mimeTypeForData(picture).name();
}

std::string AddressWith(const QByteArray& picture) {
    const QString kind = KindOf(picture);
    if (!kind.startsWith("image/")) return {};
    return "data:" + kind.toStdString() + ";base64," + picture.toBase64().toStdString();
}

// Photographs have many more dots than show.
QByteArray Lightened(const QByteArray& picture, int width) {
    constexpr qsizetype kLight = 1 << 15;
    if (picture.size() <= kLight) return picture;
    const QImage image = win32::ReadPicture({picture.data(), std::size_t(picture.size())});
    if (image.width() <= kDense * width) return picture;
    QBuffer bytes;
    image.scaledToWidth(kDense * width, Qt::SmoothTransformation)
        .save(&bytes, KindOf(picture) == "image/jpeg" ? "JPG" : "PNG");
    return bytes.data();
}

}  // namespace

std::string kxvmPictureAddress(const std::string& file, int width) {
    QFile source(QString::fromStdString(file));
    if (!QFileInfo(source).isFile() || !source.open(QIODevice::ReadOnly)) return {};
    if (!win32::IsMetafile(source)) return AddressWith(Lightened(source.readAll(), width));
    const PictureOwner own = kxvmPictureLoad({file});
    if (!own) return {};
    const int height = MulDiv(own->height, kDense * width, own->width);
    const PictureOwner picture = kxvmPictureLoad({file, kDense * width, height});
    QBuffer bytes;
    if (!picture || !win32::ToQImage(picture->bitmap).save(&bytes, "PNG")) return {};
    return AddressWith(bytes.data());
}
