#include "control/output/zip.h"

#include <zlib.h>

#include <cstdint>

namespace control {
namespace {

template <class... Numbers>
void append(std::string& bytes, Numbers... numbers) {
    const auto one = [&](auto number) {
        for (std::size_t i = 0; i < sizeof number; ++i) bytes += static_cast<char>(number >> 8 * i);
    };
    (one(numbers), ...);
}

std::string deflated(std::string_view content) {
    z_stream stream{};
    constexpr int kWithoutHeader = -15, kMemory = 8;
    deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kWithoutHeader, kMemory, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, content.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
    stream.avail_in = static_cast<uInt>(content.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

constexpr std::uint16_t kVersion = 20, kNoFlags = 0, kDeflated = 8, kNoTime = 0;
constexpr std::uint16_t kFirstDay = 1 << 5 | 1;  // of 1980: the files say nothing about when they were made

}  // namespace

void Zip::add(std::string_view name, std::string_view content) {
    const std::string packed = deflated(content);
    std::string facts;
    append(facts, kVersion, kNoFlags, kDeflated, kNoTime, kFirstDay,
           static_cast<std::uint32_t>(
               crc32(0, reinterpret_cast<const Bytef*>(content.data()), static_cast<uInt>(content.size()))),
           static_cast<std::uint32_t>(packed.size()), static_cast<std::uint32_t>(content.size()),
           static_cast<std::uint16_t>(name.size()), std::uint16_t{0});
    directory_ += "PK\1\2";
    append(directory_, kVersion);
    directory_ += facts;
    append(directory_, std::uint16_t{0}, std::uint16_t{0}, std::uint16_t{0}, std::uint32_t{0},
           static_cast<std::uint32_t>(file_.size()));
    directory_ += name;
    ++count_;
    file_.append("PK\3\4").append(facts).append(name).append(packed);
}

std::string Zip::finish() {
    const auto begin = static_cast<std::uint32_t>(file_.size());
    const auto count = static_cast<std::uint16_t>(count_);
    file_.append(directory_).append("PK\5\6");
    append(file_, std::uint16_t{0}, std::uint16_t{0}, count, count,
           static_cast<std::uint32_t>(directory_.size()), begin, std::uint16_t{0});
    return std::move(file_);
}

}  // namespace control
