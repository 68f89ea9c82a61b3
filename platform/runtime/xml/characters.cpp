#include "runtime/xml/characters.h"

#include <algorithm>

namespace kxxml {
namespace {

struct Range {
    char32_t first, last;
};

template <std::size_t Count>
bool IsIn(const Range (&ranges)[Count], char32_t character) {
    return std::ranges::any_of(
        ranges, [&](const Range& range) { return character >= range.first && character <= range.last; });
}

constexpr Range kNameStarts[] = {
    {'a', 'z'},       {'A', 'Z'},       {'_', '_'},       {':', ':'},
    {0xC0, 0xD6},     {0xD8, 0xF6},     {0xF8, 0x2FF},    {0x370, 0x37D},
    {0x37F, 0x1FFF},  {0x200C, 0x200D}, {0x2070, 0x218F}, {0x2C00, 0x2FEF},
    {0x3001, 0xD7FF}, {0xF900, 0xFDCF}, {0xFDF0, 0xFFFD}, {0x10000, 0xEFFFF},
};
constexpr Range kNameParts[] = {
    {'0', '9'}, {'-', '.'}, {0xB7, 0xB7}, {0x300, 0x36F}, {0x203F, 0x2040},
};

}  // namespace

bool isAllowed(char32_t character) {
    if (character < 0x20) return character == '\t' || character == '\n' || character == '\r';
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    return character <= 0x10FFFF && !isSurrogate && character != 0xFFFE && character != 0xFFFF;
}

std::size_t findForbidden(std::string_view text) {
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t at = text.size() - rest.size();
        if (!isAllowed(readCharacter(rest))) return at;
    }
    return std::string_view::npos;
}

std::size_t nameLength(std::string_view text) {
    std::string_view rest = text;
    std::size_t length = 0;
    while (!rest.empty()) {
        const char32_t character = readCharacter(rest);
        if (!IsIn(kNameStarts, character) && (length == 0 || !IsIn(kNameParts, character))) break;
        length = text.size() - rest.size();
    }
    return length;
}

std::string withoutForbidden(std::string_view text) {
    std::string allowed;
    while (!text.empty())
        if (const char32_t character = readCharacter(text); isAllowed(character))
            appendCharacter(allowed, character);
    return allowed;
}

void appendEscaped(std::string& text, std::string_view value, bool isAttribute) {
    std::string allowed;
    if (findForbidden(value) != std::string_view::npos) value = allowed = withoutForbidden(value);
    for (const char c : value) {
        switch (c) {
            case '&':
                text += "&amp;";
                break;
            case '<':
                text += "&lt;";
                break;
            case '>':
                text += "&gt;";
                break;
            case '\r':
                text += "&#13;";
                break;
            case '\n':
                text += "&#10;";
                break;
            case '"':
                text += isAttribute ? "&quot;" : "\"";
                break;
            case '\t':
                text += isAttribute ? "&#9;" : "\t";
                break;
            default:
                text += c;
        }
    }
}

}  // namespace kxxml
