// Characters of UTF-8.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace ascii {

// The character that begins the text, taken off it; 0 when the bytes are none.
inline char32_t readCharacter(std::string_view& text) {
    const auto lead = std::uint8_t(text.front());
    const std::size_t length = lead < 0x80 ? 1 : lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    char32_t character = length == 1 ? lead : lead & (0x7F >> length);
    bool isWhole = lead < 0x80 || (lead >= 0xC2 && lead <= 0xF4);
    for (std::size_t i = 1; i < length; ++i) {
        const auto byte = i < text.size() ? std::uint8_t(text[i]) : 0;
        isWhole &= (byte & 0xC0) == 0x80;
        character = character << 6 | (byte & 0x3F);
    }
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    isWhole &= character >= kSmallest[length] && character <= 0x10FFFF && !isSurrogate;
    text.remove_prefix(isWhole ? length : 1);
    return isWhole ? character : 0;
}

inline void appendCharacter(std::string& text, char32_t character) {
    const auto tail = [&](int shift) { text += char(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x80) {
        text += char(character);
    } else if (character < 0x800) {
        text += char(0xC0 | character >> 6);
        tail(0);
    } else if (character < 0x10000) {
        text += char(0xE0 | character >> 12);
        tail(6);
        tail(0);
    } else {
        text += char(0xF0 | character >> 18);
        tail(12);
        tail(6);
        tail(0);
    }
}

// Most texts have few letters of more than one byte.
inline void skipPlain(std::string_view& text) {
    constexpr std::uint64_t kHighBits = 0x8080'8080'8080'8080;
    std::uint64_t eight = 0;
    while (text.size() >= sizeof eight) {
        std::memcpy(&eight, text.data(), sizeof eight);
        if (eight & kHighBits) return;
        text.remove_prefix(sizeof eight);
    }
}

// `goesOn` is asked for each character. What wasn't looked at any more counts as UTF-8.
template <class GoesOn>
bool isUtf8(std::string_view text, GoesOn goesOn) {
    for (skipPlain(text); !text.empty() && goesOn(); skipPlain(text)) {
        const bool isZero = text.front() == '\0';
        if (readCharacter(text) == 0 && !isZero) return false;
    }
    return true;
}

}  // namespace ascii
