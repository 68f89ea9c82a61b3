#include "runtime/drawing/page_picture.h"

#include <QBuffer>
#include <QFile>
#include <QFileInfo>

#include "runtime/drawing/drawing.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/metafile/metafile.h"

std::string kxvmPictureAddress(const std::string& file, int width) {
    QFile source(QString::fromStdString(file));
    if (!QFileInfo(source).isFile() || !source.open(QIODevice::ReadOnly) || !win32::IsMetafile(source))
        return {};
    const PictureOwner own = kxvmPictureLoad({file});
    if (!own) return {};
    constexpr int kDense = 2;  // as many dots as good screens have
    const int height = MulDiv(own->height, kDense * width, own->width);
    const PictureOwner picture = kxvmPictureLoad({file, kDense * width, height});
    QBuffer bytes;
    if (!picture || !win32::ToQImage(picture->bitmap).save(&bytes, "PNG")) return {};
    return "data:image/png;base64," + bytes.data().toBase64().toStdString();
}
