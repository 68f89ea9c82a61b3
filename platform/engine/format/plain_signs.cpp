#include "engine/format/plain_signs.h"

#include <algorithm>

#include "ascii/utf8.h"
#include "engine/format/display_format.h"
#include "engine/property/letters.h"

namespace zve {

char32_t plainInNumber(char32_t character) {
    constexpr char32_t kPoint = 0x066B, kSeparator = 0x066C;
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
    constexpr char32_t kMiddleDot = 0x30FB, kLongVowel = 0x30FC;
    if (character == kMiddleDot) return U'/';
    if (character == kLongVowel) return U'-';
    const int digit = digitOf(character);
    return digit < 0 ? character : U'0' + static_cast<char32_t>(digit);
}

std::string withPlainSigns(std::string_view text) {
    const auto isPlain = [](char c) { return !(c & 0x80); };
    if (std::ranges::all_of(text, isPlain)) return std::string(text);  // as nearly all texts of large files
    // Within words, such as that for euro, the signs "・" and "ー" are letters.
    const auto isKatakana = [](char32_t character) { return character >= 0x30A0 && character < 0x3100; };
    std::string plain;
    char32_t before = 0;
    while (!text.empty()) {
        const char byte = text.front();
        const char32_t character = ascii::readCharacter(text);
        if (isUnseen(character)) continue;
        const char32_t meant = isBlankOfAnyWidth(character)                  ? U' '
                               : isKatakana(before) && isKatakana(character) ? character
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
