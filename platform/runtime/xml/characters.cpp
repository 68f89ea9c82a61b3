#include "runtime/xml/characters.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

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

// What Windows puts between 0x80 and 0x9F; 0 where it has nothing.
constexpr char16_t kWindowsLetters[] = {
    0x20AC, 0,      0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0,      0x017D, 0,      0,      0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0,      0x017E, 0x0178,
};

// Whether it may go on, asked for each character.
class Pace {
  public:
    explicit Pace(const MayGoOn& goesOn) : goesOn_(goesOn) {}
    bool goesOn() {
        constexpr unsigned kOften = 0xFFFF;
        return (++characters_ & kOften) != 0 || goesOn_();
    }

  private:
    const MayGoOn& goesOn_;
    unsigned characters_ = 0;
};

std::string FromUtf16(std::string_view bytes, bool highFirst, const MayGoOn& goesOn) {
    std::string text;
    text.reserve(bytes.size());
    Pace pace(goesOn);
    const auto unit = [&](std::size_t at) {
        const auto first = std::uint8_t(bytes[at]), second = std::uint8_t(bytes[at + 1]);
        return char32_t(highFirst ? first << 8 | second : second << 8 | first);
    };
    for (std::size_t i = 0; i + 1 < bytes.size() && pace.goesOn(); i += 2) {
        char32_t character = unit(i);
        const bool isPair =
            (character & 0xFC00) == 0xD800 && i + 3 < bytes.size() && (unit(i + 2) & 0xFC00) == 0xDC00;
        if (isPair) {
            character = 0x10000 + ((character & 0x3FF) << 10 | (unit(i + 2) & 0x3FF));
            i += 2;
        }
        appendCharacter(text, character);
    }
    return text;
}

std::string FromWindowsLetters(std::string_view bytes, const MayGoOn& goesOn) {
    std::string text;
    text.reserve(2 * bytes.size());  // to move it all while it grows would take long
    Pace pace(goesOn);
    for (const char c : bytes) {
        if (!pace.goesOn()) break;
        const auto byte = std::uint8_t(c);
        appendCharacter(text, byte >= 0x80 && byte < 0xA0 ? kWindowsLetters[byte - 0x80] : byte);
    }
    return text;
}

// Most texts have few letters of more than one byte.
void SkipPlain(std::string_view& text) {
    constexpr std::uint64_t kHighBits = 0x8080'8080'8080'8080;
    std::uint64_t eight = 0;
    while (text.size() >= sizeof eight) {
        std::memcpy(&eight, text.data(), sizeof eight);
        if (eight & kHighBits) return;
        text.remove_prefix(sizeof eight);
    }
}

// What wasn't looked at any more counts as such.
bool IsUtf8(std::string_view text, const MayGoOn& goesOn) {
    Pace pace(goesOn);
    for (SkipPlain(text); !text.empty() && pace.goesOn(); SkipPlain(text)) {
        const bool isZero = text.front() == '\0';
        if (takeCharacter(text) == 0 && !isZero) return false;
    }
    return true;
}

}  // namespace

char32_t takeCharacter(std::string_view& text) {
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

void appendCharacter(std::string& text, char32_t character) {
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

bool isAllowed(char32_t character) {
    if (character < 0x20) return character == '\t' || character == '\n' || character == '\r';
    const bool isSurrogate = character >= 0xD800 && character < 0xE000;
    return character <= 0x10FFFF && !isSurrogate && character != 0xFFFE && character != 0xFFFF;
}

std::size_t findForbidden(std::string_view text) {
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t at = text.size() - rest.size();
        if (!isAllowed(takeCharacter(rest))) return at;
    }
    return std::string_view::npos;
}

std::size_t nameLength(std::string_view text) {
    std::string_view rest = text;
    std::size_t length = 0;
    while (!rest.empty()) {
        const char32_t character = takeCharacter(rest);
        if (!IsIn(kNameStarts, character) && (length == 0 || !IsIn(kNameParts, character))) break;
        length = text.size() - rest.size();
    }
    return length;
}

std::string withPlainLineEnds(std::string_view text) {
    std::string plain;
    plain.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\r' && text.substr(i + 1).starts_with('\n')) continue;
        plain += text[i] == '\r' ? '\n' : text[i];
    }
    return plain;
}

void makeUtf8(std::string& bytes, const MayGoOn& goesOn) {
    using namespace std::string_view_literals;
    for (const auto& [beginning, highFirst] : {std::pair("\xFF\xFE"sv, false), std::pair("\xFE\xFF"sv, true)})
        if (bytes.starts_with(beginning)) {
            bytes = FromUtf16(std::string_view(bytes).substr(2), highFirst, goesOn);
            return;
        }
    if (bytes.starts_with("<\0"sv) || bytes.starts_with("\0<"sv))
        bytes = FromUtf16(bytes, bytes.front() == '\0', goesOn);
    else if (bytes.starts_with("\xEF\xBB\xBF"))
        bytes.erase(0, 3);
    if (!IsUtf8(bytes, goesOn)) bytes = FromWindowsLetters(bytes, goesOn);
}

std::string asUtf8(std::string_view bytes) {
    std::string text(bytes);
    makeUtf8(text);
    return text;
}

std::string decoded(std::string_view bytes) {
    return withPlainLineEnds(asUtf8(bytes));
}

void appendEscaped(std::string& text, std::string_view value, bool isAttribute) {
    std::string allowed;
    if (findForbidden(value) != std::string_view::npos) {
        for (std::string_view rest = value; !rest.empty();)
            if (const char32_t character = takeCharacter(rest); isAllowed(character))
                appendCharacter(allowed, character);
        value = allowed;
    }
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
