// What people know of the letters and signs of their language. ICU answers, and is asked nowhere else.
#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>

namespace zve {

void useAlphabetOf(const std::string& locale);  // as "sv_SE"

// The order in which people look for texts: capitals and accents count only between texts that are otherwise
// the same. Equal are only equal texts.
std::strong_ordering compareInAlphabet(std::string_view left, std::string_view right);

// Both cases are the same in every country.
char32_t smallLetter(char32_t letter);
char32_t capitalLetter(char32_t letter);

// All of them, so that places in the text may change.
std::string inSmallLetters(std::string_view text);

// As people look for a text: capitals don't count, nor the dots by which Turkish tells two letters apart, nor
// what Greek makes of a letter at the end.
std::string asLookedFor(std::string_view text);

// As names are written where only plain letters may stand: "Straße", "Żółć" and "título" as "Strasse", "Zolc"
// and "titulo".
std::string withoutAccents(std::string_view text);

struct FoundName {
    std::size_t place;  // in the name without its accents
    bool isAll;
};
// Where a name has what somebody types who leaves out accents, as "garcía perez" for "garcía pérez". Those
// that he types count. Both are as they are looked for.
std::optional<FoundName> findWithoutAccents(std::string_view typed, std::string_view name);

bool isLetter(char32_t character);
int digitOf(char32_t character);  // of any script; -1 when it is none
bool isBlankOfAnyWidth(char32_t character);
bool isUnseen(char32_t character);  // as marks of direction, and of places where a line may break

// Whether its last word is of a language that is written from right to left.
bool endsFromRight(std::string_view text);

// As "$", but none of a hundredth, as "¢".
bool isCurrencySign(std::string_view text);
bool isCurrencyCode(std::string_view text);  // as "EUR"

}  // namespace zve
