// How rich texts write characters.
#pragma once

#include "ascii/utf8.h"

namespace ascii {

// Takes one character off the text; a broken one becomes a question mark.
inline void moveCharacterToRtf(std::string_view& text, std::string& rtf) {
    const char first = text.front();
    const char32_t character = readCharacter(text);
    const auto unit = [&](char32_t number) { rtf += "\\u" + std::to_string(std::int16_t(number)) + '?'; };
    if (character < 0x80) {
        if (first == '\\' || first == '{' || first == '}') rtf += '\\';
        rtf += character ? first : '?';
    } else if (character < 0x10000) {
        unit(character);
    } else {
        unit(0xD7C0 + (character >> 10));
        unit(0xDC00 + (character & 0x3FF));
    }
}

}  // namespace ascii
