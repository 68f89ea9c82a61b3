// What may stand beside a number without making another one of it.
#pragma once

#include <string_view>

namespace zve {

enum class Side { Before, After };

// Whether the word is the sign, the code or a usual name of a currency, or the user's own one. Of other words
// nobody knows what they do to the number: "5k" is five thousand, and "▲5" less than nothing in Japan.
bool isCurrency(std::string_view word, Side side);

}  // namespace zve
