// Capitals of ASCII within UTF-8 text, in any locale.
#pragma once

namespace ascii {

constexpr char toUpper(char c) {
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c;
}

}  // namespace ascii
