#include "runtime/drawing/page_picture.h"

#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QMimeDatabase>

#include "runtime/drawing/drawing.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/metafile/metafile.h"

namespace {

std::string AddressWith(const QByteArray& picture) {
    const QString kind = QMimeDatabase().mimeTypeForData(picture).name();
    if (!kind.startsWith("image/")) return {};
    return "data:" + kind.toStdString() + ";base64," + picture.toBase64().toStdString();
}

}  // namespace

std::string kxvmPictureAddress(const std::string& file, int width) {
    QFile source(QString::fromStdString(file));
    if (!QFileInfo(source).isFile() || !source.open(QIODevice::ReadOnly)) return {};
    if (!win32::IsMetafile(source)) return AddressWith(source.readAll());
    const PictureOwner own = kxvmPictureLoad({file});
    if (!own) return {};
    constexpr int kDense = 2;  // as many dots as good screens have
    const int height = MulDiv(own->height, kDense * width, own->width);
    const PictureOwner picture = kxvmPictureLoad({file, kDense * width, height});
    QBuffer bytes;
    if (!picture || !win32::ToQImage(picture->bitmap).save(&bytes, "PNG")) return {};
    return AddressWith(bytes.data());
}
