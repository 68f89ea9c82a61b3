// Capital and small letters: which names are the same but for these, and how a text changes into one of
// both.
#pragma once

#include <string>
#include <string_view>

#include "ascii/ascii.h"

namespace zve {

// Keywords are written in ASCII letters.
using ascii::sameName;
using ascii::toLower;

constexpr bool beginsWithName(std::string_view text, std::string_view name) {
    return text.size() >= name.size() && sameName(text.substr(0, name.size()), name);
}

// Whether the byte belongs to a character that began before it.
constexpr bool continuesCharacter(char c) {
    return (c & 0xC0) == 0x80;
}

// Names and other texts of the user may hold any letter.
std::string lowerCase(std::string_view text);
std::string upperCase(std::string_view text);

}  // namespace zve
