// What a metafile consists of: words of two bytes, the lower one first.
#pragma once

#include <cstdint>
#include <string_view>

#include "win32/types.h"

namespace win32::metafile {

// Thrown where a file isn't what it says to be.
struct Damaged {};

// Reads one after the other, and nothing beyond the end.
class Words {
  public:
    explicit Words(std::string_view bytes) : bytes_(bytes) {}

    std::uint16_t word() {
        const std::string_view two = bytes(2);
        return static_cast<std::uint16_t>(static_cast<std::uint8_t>(two[0]) |
                                          static_cast<std::uint8_t>(two[1]) << 8);
    }
    int number() { return static_cast<std::int16_t>(word()); }
    std::uint32_t longWord() {
        const std::uint32_t low = word();
        return low | std::uint32_t{word()} << 16;
    }
    // The last parameter of a call comes first in its record.
    POINT point() {
        const int y = number();
        return {number(), y};
    }
    std::string_view bytes(std::size_t count) {
        if (count > bytes_.size()) throw Damaged();
        const std::string_view taken = bytes_.substr(0, count);
        bytes_.remove_prefix(count);
        return taken;
    }
    std::string_view rest() const { return bytes_; }

  private:
    std::string_view bytes_;
};

}  // namespace win32::metafile
