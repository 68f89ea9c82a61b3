#pragma once

#include <compare>
#include <string_view>

namespace zve {

// The order in which people look for texts: capitals and accents count only between texts that are otherwise
// the same. Equal are only equal texts.
std::strong_ordering compareInAlphabet(std::string_view left, std::string_view right);

}  // namespace zve
