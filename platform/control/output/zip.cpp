#include "control/output/zip.h"

namespace control {
namespace {

template <class... Numbers>
std::string BytesOf(Numbers... numbers) {
    std::string bytes;
    const auto one = [&](auto number) {
        for (std::size_t i = 0; i < sizeof number; ++i) bytes += static_cast<char>(number >> 8 * i);
    };
    (one(numbers), ...);
    return bytes;
}

using Short = std::uint16_t;
using Long = std::uint32_t;

// The sizes stand behind each file, when they are known.
constexpr Short kVersion = 20, kSizesBehind = 8, kDeflated = 8, kNoTime = 0;
constexpr Short kFirstDay = 1 << 5 | 1;  // of 1980: the files say nothing about when they were made

}  // namespace

void Zip::append(std::string& out, std::string_view bytes) {
    out += bytes;
    size_ += static_cast<Long>(bytes.size());
}

void Zip::pack(std::string& out, std::string_view content, int flush) {
    stream_.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
    stream_.avail_in = static_cast<uInt>(content.size());
    do {
        Bytef room[1 << 14];
        stream_.next_out = room;
        stream_.avail_out = sizeof room;
        deflate(&stream_, flush);
        const std::size_t length = sizeof room - stream_.avail_out;
        append(out, {reinterpret_cast<const char*>(room), length});
        packed_ += static_cast<Long>(length);
    } while (stream_.avail_out == 0);
}

void Zip::begin(std::string& out, std::string_view name) {
    end(out);
    constexpr int kWithoutHeader = -15, kMemory = 8;
    deflateInit2(&stream_, Z_BEST_SPEED, Z_DEFLATED, kWithoutHeader, kMemory, Z_DEFAULT_STRATEGY);
    name_ = name;
    begin_ = size_;
    unpacked_ = packed_ = check_ = 0;
    append(out, "PK\3\4" +
                    BytesOf(kVersion, kSizesBehind, kDeflated, kNoTime, kFirstDay, Long{0}, Long{0}, Long{0},
                            static_cast<Short>(name_.size()), Short{0}) +
                    name_);
}

void Zip::write(std::string& out, std::string_view content) {
    unpacked_ += static_cast<Long>(content.size());
    check_ = static_cast<Long>(
        crc32(check_, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size())));
    pack(out, content, Z_NO_FLUSH);
}

void Zip::end(std::string& out) {
    if (name_.empty()) return;
    pack(out, {}, Z_FINISH);
    deflateEnd(&stream_);
    append(out, "PK\7\10" + BytesOf(check_, packed_, unpacked_));
    directory_ +=
        "PK\1\2" +
        BytesOf(kVersion, kVersion, kSizesBehind, kDeflated, kNoTime, kFirstDay, check_, packed_, unpacked_,
                static_cast<Short>(name_.size()), Short{0}, Short{0}, Short{0}, Short{0}, Long{0}, begin_) +
        name_;
    name_.clear();
    ++count_;
}

void Zip::finish(std::string& out) {
    end(out);
    const Long begin = size_;
    const auto count = static_cast<Short>(count_);
    append(out, directory_);
    append(out, "PK\5\6" + BytesOf(Short{0}, Short{0}, count, count, static_cast<Long>(directory_.size()),
                                   begin, Short{0}));
}

}  // namespace control
