#include "engine/expression/text_functions.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>

namespace zve {
namespace {

bool continuesCharacter(char c) {
    return (c & 0xC0) == 0x80;
}

std::size_t nextCharacter(std::string_view text, std::size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && continuesCharacter(text[at])) ++at;
    return at;
}

std::size_t byteOffset(std::string_view text, long characters) {
    std::size_t at = 0;
    while (characters-- > 0 && at < text.size()) at = nextCharacter(text, at);
    return at;
}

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

long length(std::string_view text) {
    return std::count_if(text.begin(), text.end(), [](char c) { return !continuesCharacter(c); });
}

std::string middle(std::string_view text, long start, long count) {
    if (start < 1 || count < 1) return {};
    text.remove_prefix(byteOffset(text, start - 1));
    return std::string(text.substr(0, byteOffset(text, count)));
}

long position(std::string_view text, std::string_view wanted, long start) {
    if (wanted.empty() || start < 1) return 0;
    const auto found = text.find(wanted, byteOffset(text, start - 1));
    return found == std::string_view::npos ? 0 : length(text.substr(0, found)) + 1;
}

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

std::string_view trimmed(std::string_view text, bool left, bool right) {
    if (left) text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    if (right) text.remove_suffix(text.size() - (text.find_last_not_of(' ') + 1));
    return text;
}

bool isLike(std::string_view text, std::string_view pattern) {
    std::size_t at = 0;
    std::size_t in = 0;
    std::size_t retryAt = 0;
    std::size_t retryIn = std::string_view::npos;  // behind the last "%" passed
    while (at < text.size()) {
        if (in < pattern.size() && pattern[in] == '%') {
            retryIn = ++in;
            retryAt = at;
        } else if (in < pattern.size() && pattern[in] == '_') {
            at = nextCharacter(text, at);
            ++in;
        } else if (in < pattern.size() && pattern[in] == text[at]) {
            ++at;
            ++in;
        } else if (retryIn != std::string_view::npos) {
            at = retryAt = nextCharacter(text, retryAt);
            in = retryIn;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of('%', in) == std::string_view::npos;
}

}  // namespace zve
