#pragma once

#include <string>
#include <string_view>

namespace zve {

// Keywords are written in ASCII letters.
constexpr char toLower(char c) {
    return c >= 'A' && c <= 'Z' ? char(c + 32) : c;
}

constexpr bool sameName(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (std::size_t i = 0; i < a.size(); ++i)
        if (toLower(a[i]) != toLower(b[i])) return false;
    return true;
}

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
