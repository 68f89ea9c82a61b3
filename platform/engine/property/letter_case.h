#pragma once

#include <string>
#include <string_view>

namespace zve {

// Keywords and names of the language differ from each other in ASCII letters only.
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

inline std::string lowerCase(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = toLower(c);
    return lower;
}

}  // namespace zve
