// What may stand beside a number without making another one of it.
#pragma once

#include <string_view>

namespace zve {

enum class Side { Before, After };

// Whether the word is a unit, or the sign, the code or a usual name of a currency. Of other words nobody
// knows what they do to the number: "5k" is five thousand, and "▲5" less than nothing in Japan.
bool keepsNumber(std::string_view word, Side side);

// As "$", which nobody abbreviates: the point of "$.50" is the number's, that of "Fr.50" isn't.
bool endsWithSign(std::string_view text);

}  // namespace zve
