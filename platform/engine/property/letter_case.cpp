#include "engine/property/letter_case.h"

#include <locale.h>
#include <wctype.h>

namespace zve {
namespace {

locale_t unicodeLocale() {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

// The letters whose case changes all have two bytes, and so does nearly every counterpart of theirs.
template <typename Change>
std::string changeCase(std::string_view text, Change change) {
    std::string result(text);
    for (std::size_t i = 0; i < result.size(); ++i) {
        const auto c = static_cast<unsigned char>(result[i]);
        if (c < 0x80) {
            result[i] = static_cast<char>(change(c));
        } else if (c >= 0xC2 && c <= 0xDF && i + 1 < result.size() && continuesCharacter(result[i + 1])) {
            const auto letter = (c & 0x1FU) << 6 | (static_cast<unsigned char>(result[i + 1]) & 0x3FU);
            const auto changed = static_cast<unsigned>(change(letter));
            if (changed >= 0x80 && changed < 0x800) {
                result[i] = static_cast<char>(0xC0 | changed >> 6);
                result[i + 1] = static_cast<char>(0x80 | (changed & 0x3F));
            }
            ++i;
        }
    }
    return result;
}

wint_t changeAscii(wint_t c, char first, int distance) {
    const bool letter = c >= static_cast<wint_t>(first) && c < static_cast<wint_t>(first) + 26;
    return letter ? c + static_cast<wint_t>(distance) : c;
}

}  // namespace

std::string lowerCase(std::string_view text) {
    const locale_t locale = unicodeLocale();
    return changeCase(text, [=](wint_t c) {
        return c >= 0x80 && locale ? towlower_l(c, locale) : changeAscii(c, 'A', 32);
    });
}

std::string upperCase(std::string_view text) {
    const locale_t locale = unicodeLocale();
    return changeCase(text, [=](wint_t c) {
        return c >= 0x80 && locale ? towupper_l(c, locale) : changeAscii(c, 'a', -32);
    });
}

}  // namespace zve
