// The order in which texts are sorted, as people look for them in their language: capitals and accents count
// only between texts that are otherwise the same.
#pragma once

#include <compare>
#include <string_view>

namespace zve {

// Equal are only equal texts.
std::strong_ordering compareInAlphabet(std::string_view left, std::string_view right);

void useAlphabetOf(std::string_view language);

}  // namespace zve
