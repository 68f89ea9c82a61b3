#include <QBuffer>
#include <QImageReader>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <zlib.h>

#include "win32/gdi/qt_bridge.h"
#include "win32/metafile/metafile.h"

namespace {

constexpr qsizetype kLargestDrawing = qsizetype{64} << 20;

// A drawing may be packed, and be a thousand times as large as its file. Nothing when it is too large.
QByteArray Unpacked(const QByteArray& drawing) {
    constexpr int kWithGzipHeader = 31;
    if (!drawing.startsWith("\x1F\x8B")) return drawing.size() > kLargestDrawing ? QByteArray() : drawing;
    z_stream stream{};
    if (inflateInit2(&stream, kWithGzipHeader) != Z_OK) return {};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(drawing.data()));
    stream.avail_in = static_cast<uInt>(drawing.size());
    constexpr qsizetype kPiece = qsizetype{1} << 16;
    QByteArray result;
    int state = Z_OK;
    while (state == Z_OK && result.size() <= kLargestDrawing) {
        const qsizetype known = result.size();
        result.resize(known + kPiece);
        stream.next_out = reinterpret_cast<Bytef*>(result.data() + known);
        stream.avail_out = static_cast<uInt>(kPiece);
        state = inflate(&stream, Z_NO_FLUSH);
        result.chop(static_cast<qsizetype>(stream.avail_out));
    }
    inflateEnd(&stream);
    return state == Z_STREAM_END ? result : QByteArray();
}

bool IsDrawing(const QByteArray& format) {
    return format.isEmpty() || format.startsWith("svg");
}

// By what it holds: a file may be called anything.
QByteArray FormatOf(QIODevice& picture) {
    QImageReader reader(&picture);
    reader.setDecideFormatFromContent(true);
    return reader.format();
}

QByteArray WithoutOtherFiles(const QByteArray& drawing);

// The address of a picture within a drawing, if it holds the picture itself; else empty.
QString OwnPicture(QStringView address) {
    constexpr QLatin1String kBegin("base64,");
    const qsizetype begin = address.lastIndexOf(kBegin);
    if (!address.trimmed().startsWith(QLatin1String("data:")) || begin < 0) return {};
    QByteArray picture = QByteArray::fromBase64(address.sliced(begin + kBegin.size()).toLatin1());
    QBuffer buffer(&picture);
    buffer.open(QIODevice::ReadOnly);
    if (IsDrawing(FormatOf(buffer))) picture = WithoutOtherFiles(picture);
    if (picture.isEmpty()) return {};
    return QLatin1String("data:;base64,") + QLatin1String(picture.toBase64());
}

// False: the element was left out, because it would show another file.
bool CopyBeginning(QXmlStreamReader& reader, QXmlStreamWriter& writer) {
    QXmlStreamAttributes attributes;
    for (const QXmlStreamAttribute& attribute : reader.attributes()) {
        const QString name = attribute.qualifiedName().toString();
        QString value = attribute.value().toString();
        if (reader.name() == QLatin1String("image") && name.endsWith(QLatin1String("href"))) {
            value = OwnPicture(value);
            if (value.isEmpty()) return reader.skipCurrentElement(), false;
        }
        attributes.append(name, value);
    }
    writer.writeStartElement(reader.qualifiedName().toString());
    writer.writeAttributes(attributes);
    return true;
}

// Qt opens whatever a drawing names: the drawing itself, until no memory is left, or a device that never
// ends. Its style sheets are named in front of it.
QByteArray WithoutOtherFiles(const QByteArray& drawing) {
    QXmlStreamReader reader(drawing);
    reader.setNamespaceProcessing(false);
    QByteArray result;
    QXmlStreamWriter writer(&result);
    reader.readNextStartElement();
    int depth = 0;
    do {
        if (reader.isCharacters()) writer.writeCharacters(reader.text().toString());
        if (reader.isEndElement()) writer.writeEndElement(), --depth;
        if (reader.isStartElement()) depth += CopyBeginning(reader, writer);
        reader.readNext();
    } while (depth > 0 && !reader.atEnd());
    return depth > 0 ? QByteArray() : result;
}

}  // namespace

QImage win32::ReadPicture(QIODevice& source, QSize size) {
    if (win32::IsMetafile(source)) {
        const QByteArray file = source.read(kLargestDrawing + 1);
        return file.size() > kLargestDrawing ? QImage() : win32::ReadMetafile(file.toStdString(), size);
    }
    if (!IsDrawing(FormatOf(source))) {
        QImageReader reader(&source);
        reader.setDecideFormatFromContent(true);
        reader.setAutoTransform(true);
        return reader.read();
    }
    QByteArray drawing = WithoutOtherFiles(Unpacked(source.read(kLargestDrawing + 1)));
    QBuffer buffer(&drawing);
    QImageReader reader(&buffer, "svg");
    if (!size.isEmpty()) reader.setScaledSize(size);
    return reader.read();
}

// Photographs take long to read, and begin with what they are.
bool win32::HoldsPicture(QIODevice& source) {
    return !IsDrawing(FormatOf(source)) || !ReadPicture(source).isNull();
}

QImage win32::ReadPicture(std::string_view bytes) {
    QByteArray data = QByteArray::fromRawData(bytes.data(), static_cast<qsizetype>(bytes.size()));
    QBuffer buffer(&data);
    buffer.open(QIODevice::ReadOnly);
    return ReadPicture(buffer);
}
