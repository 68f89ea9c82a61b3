#include <QIODevice>

#include <zlib.h>

#include <array>

#include "win32/gdi/qt_bridge.h"

bool win32::FitsUnpacked(QIODevice& picture) {
    constexpr qint64 kLargest = qint64{64} << 20;
    constexpr int kWithGzipHeader = 31;
    const QByteArray packed = picture.peek(2) == "\x1F\x8B" ? picture.peek(picture.size()) : QByteArray();
    z_stream stream{};
    if (packed.isEmpty() || inflateInit2(&stream, kWithGzipHeader) != Z_OK) return true;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    std::array<Bytef, 1 << 16> piece;
    qint64 size = 0;
    for (int result = Z_OK; result == Z_OK && size <= kLargest;) {
        stream.next_out = piece.data();
        stream.avail_out = static_cast<uInt>(piece.size());
        result = inflate(&stream, Z_NO_FLUSH);
        size += static_cast<qint64>(piece.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    return size <= kLargest;
}
