#include "engine/property/letter_case.h"

#include "ascii/utf8.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

char32_t toPlain(char32_t letter) {
    constexpr char32_t kWithoutDot = U'ı', kAtTheEnd = U'ς';
    return letter == kWithoutDot ? U'i' : letter == kAtTheEnd ? U'σ' : smallLetter(letter);
}

template <char32_t (*change)(char32_t)>
std::string changed(std::string_view text, bool keepsPlaces) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        if (const auto first = static_cast<unsigned char>(text.front()); first < 0x80) {
            result += static_cast<char>(change(first));
            text.remove_prefix(1);
            continue;
        }
        const std::string_view before = text;
        const char32_t letter = ascii::readCharacter(text);
        const std::string_view asItIs = before.substr(0, before.size() - text.size());
        std::string other;
        if (letter) ascii::appendCharacter(other, change(letter));
        const bool fits = letter && (!keepsPlaces || other.size() == asItIs.size());
        result += fits ? std::string_view(other) : asItIs;
    }
    return result;
}

}  // namespace

std::string inSmallLetters(std::string_view text) {
    return changed<smallLetter>(text, false);
}

std::string asLookedFor(std::string_view text) {
    return changed<toPlain>(text, false);
}

// Places in the text stay the same: a letter whose small one has more or fewer bytes stays.
std::string lowerCase(std::string_view text) {
    return changed<smallLetter>(text, true);
}

std::string upperCase(std::string_view text) {
    return changed<capitalLetter>(text, false);
}

}  // namespace zve
