// Letters in both cases, the same in every country.
#pragma once

#include <string>
#include <string_view>

namespace zve {

char32_t smallLetter(char32_t letter);
char32_t capitalLetter(char32_t letter);

// All of them, so that places in the text may change.
std::string inSmallLetters(std::string_view text);

// As people look for a text: capitals don't count, nor the dots by which Turkish tells two letters apart, nor
// what Greek makes of a letter at the end.
std::string asLookedFor(std::string_view text);

}  // namespace zve
