#include "control/data/unzip.h"

#include <zlib.h>

#include <algorithm>
#include <cstdint>

namespace control {
namespace {

// Nothing gets smaller than that by packing.
constexpr std::size_t kMostTimes = 1040;

// Little-endian; 0 behind the end.
std::size_t NumberAt(std::string_view bytes, std::size_t at, int length) {
    std::size_t number = 0;
    for (int i = length - 1; i >= 0; --i) {
        const std::size_t place = at + static_cast<std::size_t>(i);
        number = number << 8 | (place < bytes.size() ? static_cast<unsigned char>(bytes[place]) : 0);
    }
    return number;
}

std::optional<std::string> Inflated(std::string_view packed, std::size_t size, const MayGoOn& goesOn) {
    constexpr std::size_t kPiece = 1 << 20;
    std::string content;
    content.reserve(size);
    z_stream stream{};
    constexpr int kWithoutHeader = -15;
    if (inflateInit2(&stream, kWithoutHeader) != Z_OK) return std::nullopt;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());
    int result = Z_OK;
    while (result == Z_OK && goesOn()) {
        const std::size_t before = content.size(), room = std::min(kPiece, size - before);
        content.resize(before + room);
        stream.next_out = reinterpret_cast<Bytef*>(content.data() + before);
        stream.avail_out = static_cast<uInt>(room);
        result = inflate(&stream, Z_NO_FLUSH);
        content.resize(content.size() - stream.avail_out);
    }
    inflateEnd(&stream);
    const bool isWhole = result == Z_STREAM_END && content.size() == size;
    return isWhole ? std::optional(std::move(content)) : std::nullopt;
}

}  // namespace

std::optional<std::string> UnzippedFile(std::string_view zip, std::string_view name, UnzipRoom& room,
                                        const MayGoOn& goesOn) {
    constexpr std::string_view kEntry = "PK\1\2", kEnd = "PK\5\6";
    constexpr std::size_t kEntryLength = 46, kFileLength = 30, kStored = 0, kDeflated = 8;
    const std::size_t end = zip.rfind(kEnd);
    if (end == std::string_view::npos) return std::nullopt;
    for (std::size_t at = NumberAt(zip, end + 16, 4);
         at + kEntryLength <= end && zip.substr(at).starts_with(kEntry);) {
        const std::size_t nameLength = NumberAt(zip, at + 28, 2);
        if (zip.substr(at + kEntryLength).substr(0, nameLength) != name) {
            at += kEntryLength + nameLength + NumberAt(zip, at + 30, 2) + NumberAt(zip, at + 32, 2);
            continue;
        }
        const std::size_t method = NumberAt(zip, at + 10, 2), packedSize = NumberAt(zip, at + 20, 4),
                          size = NumberAt(zip, at + 24, 4), file = NumberAt(zip, at + 42, 4),
                          begin =
                              file + kFileLength + NumberAt(zip, file + 26, 2) + NumberAt(zip, file + 28, 2);
        if (begin > zip.size() || packedSize > zip.size() - begin || size / kMostTimes > packedSize)
            return std::nullopt;
        room.isExceeded = std::max(size, packedSize) > room.left;
        if (room.isExceeded) return std::nullopt;
        room.left -= std::max(size, packedSize);
        const std::string_view packed = zip.substr(begin, packedSize);
        if (method == kStored) return std::string(packed);
        return method == kDeflated ? Inflated(packed, size, goesOn) : std::nullopt;
    }
    return std::nullopt;
}

}  // namespace control
