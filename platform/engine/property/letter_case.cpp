#include "engine/property/letter_case.h"

#include <locale.h>
#include <wctype.h>

#include "ascii/utf8.h"

namespace zve {
namespace {

locale_t unicodeLocale() {
    static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return locale;
}

// A letter whose counterpart has more or fewer bytes stays, so that places in the text stay the same.
template <typename Change>
std::string changeCase(std::string_view text, Change change) {
    std::string result(text);
    for (std::string_view rest = text; !rest.empty();) {
        const std::size_t place = text.size() - rest.size();
        const auto first = static_cast<unsigned char>(rest.front());
        if (first < 0x80) {
            result[place] = static_cast<char>(change(first));
            rest.remove_prefix(1);
            continue;
        }
        std::string changed;
        if (const char32_t letter = ascii::takeCharacter(rest))
            ascii::appendCharacter(changed, static_cast<char32_t>(change(letter)));
        const std::size_t length = text.size() - rest.size() - place;
        if (changed.size() == length) result.replace(place, length, changed);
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
