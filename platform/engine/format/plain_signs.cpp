#include "engine/format/plain_signs.h"

#include <algorithm>
#include <iterator>

#include "ascii/utf8.h"
#include "engine/format/display_format.h"

namespace zve {
namespace {

constexpr char32_t kMiddleDot = 0x30FB, kLongVowel = 0x30FC;

// As in the Japanese word for euro.
bool isWithinWord(char32_t before, char32_t character) {
    const bool isKatakana = before > 0x30A0 && before <= kLongVowel;
    return isKatakana && (character == kMiddleDot || character == kLongVowel);
}

struct Range {
    char32_t first, last;
};
constexpr Range kBlanks[] = {
    {0xA0, 0xA0}, {0x2000, 0x200A}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x3000, 0x3000}};
// Marks of direction and of places where a line may break.
constexpr Range kUnseen[] = {{0xAD, 0xAD},     {0x61C, 0x61C},   {0x200B, 0x200F},
                             {0x202A, 0x202E}, {0x2060, 0x2069}, {0xFEFF, 0xFEFF}};

template <std::size_t Count>
bool isAmong(const Range (&ranges)[Count], char32_t character) {
    return std::ranges::any_of(
        ranges, [=](const Range& range) { return character >= range.first && character <= range.last; });
}

}  // namespace

char32_t plainInNumber(char32_t character) {
    constexpr char32_t kPoint = 0x066B, kSeparator = 0x066C;
    constexpr char32_t kZeros[] = {
        0x0660,  0x06F0,  0x07C0,  0x0966,  0x09E6,  0x0A66,  0x0AE6,  0x0B66,  0x0BE6,  0x0C66,  0x0CE6,
        0x0D66,  0x0DE6,  0x0E50,  0x0ED0,  0x0F20,  0x1040,  0x1090,  0x17E0,  0x1810,  0x1946,  0x19D0,
        0x1A80,  0x1A90,  0x1B50,  0x1BB0,  0x1C40,  0x1C50,  0xA620,  0xA8D0,  0xA900,  0xA9D0,  0xA9F0,
        0xAA50,  0xABF0,  0xFF10,  0x104A0, 0x10D30, 0x11066, 0x110F0, 0x11136, 0x111D0, 0x112F0, 0x11450,
        0x114D0, 0x11650, 0x116C0, 0x11730, 0x118E0, 0x11950, 0x11C50, 0x11D50, 0x11DA0, 0x16A60, 0x16AC0,
        0x16B50, 0x1D7CE, 0x1D7D8, 0x1D7E2, 0x1D7EC, 0x1D7F6, 0x1E140, 0x1E2F0, 0x1E950, 0x1FBF0};
    if (character < 0x80) return character;
    if (character == kPoint) return static_cast<char32_t>(formatSettings().decimalPoint);
    if (character == kSeparator) return static_cast<char32_t>(formatSettings().thousandsSeparator);
    // Office programs write a minus as a dash. Left alone it would pass for the sign of a currency.
    constexpr char32_t kMinus = 0x2212, kRaisedStroke = 0x2019;
    if ((character >= 0x2010 && character <= 0x2015) || character == kMinus) return U'-';
    if (character == kRaisedStroke) return U'\'';
    // Input methods of East Asia make wide signs of the keys, or those that their languages need more often.
    constexpr char32_t kWide = 0xFF00 - 0x20;
    if ((character >= kWide + U'%' && character <= kWide + U'/') || character == kWide + U':')
        return character - kWide;
    constexpr char32_t kFullStop = 0x3002;
    if (character == kFullStop) return U'.';
    if (character == kMiddleDot) return U'/';
    if (character == kLongVowel) return U'-';
    const char32_t* const next = std::ranges::upper_bound(kZeros, character);
    const bool isDigit = next != std::begin(kZeros) && character - next[-1] < 10;
    return isDigit ? U'0' + character - next[-1] : character;
}

std::string withPlainSigns(std::string_view text) {
    const auto isPlain = [](char c) { return !(c & 0x80); };
    if (std::ranges::all_of(text, isPlain)) return std::string(text);  // as nearly all texts of large files
    std::string plain;
    char32_t before = 0;
    while (!text.empty()) {
        const char byte = text.front();
        const char32_t character = ascii::takeCharacter(text);
        if (isAmong(kUnseen, character)) continue;
        const char32_t meant = isAmong(kBlanks, character)       ? U' '
                               : isWithinWord(before, character) ? character
                                                                 : plainInNumber(character);
        if (meant)
            ascii::appendCharacter(plain, meant);
        else
            plain += byte;
        before = character;
    }
    return plain;
}

}  // namespace zve
