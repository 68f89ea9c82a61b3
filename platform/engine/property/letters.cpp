#include "engine/property/letters.h"

#include <unicode/uchar.h>

namespace zve {

char32_t smallLetter(char32_t letter) {
    return static_cast<char32_t>(u_tolower(static_cast<UChar32>(letter)));
}

char32_t capitalLetter(char32_t letter) {
    return static_cast<char32_t>(u_toupper(static_cast<UChar32>(letter)));
}

}  // namespace zve
