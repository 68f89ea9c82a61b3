#include "engine/property/letters.h"

#include <unicode/localpointer.h>
#include <unicode/translit.h>
#include <unicode/uchar.h>
#include <unicode/ucol.h>
#include <unicode/ucurr.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <unordered_map>

#include "ascii/utf8.h"

namespace zve {
namespace {

struct Alphabet {
    std::string locale;
    icu::LocalUCollatorPointer order;  // once something is sorted
};
Alphabet& alphabet() {
    static Alphabet alphabet;
    return alphabet;
}

}  // namespace

void useAlphabetOf(const std::string& locale) {
    alphabet().locale = locale;
    alphabet().order.adoptInstead(nullptr);
}

std::strong_ordering compareInAlphabet(std::string_view left, std::string_view right) {
    if (left == right) return std::strong_ordering::equal;
    auto& [locale, order] = alphabet();
    UErrorCode error = U_ZERO_ERROR;
    if (order.isNull()) order.adoptInstead(ucol_open(locale.c_str(), &error));
    const auto length = [](std::string_view text) { return static_cast<std::int32_t>(text.size()); };
    const int found =
        ucol_strcollUTF8(order.getAlias(), left.data(), length(left), right.data(), length(right), &error);
    return found ? found <=> 0 : left <=> right;
}

char32_t smallLetter(char32_t letter) {
    return static_cast<char32_t>(u_tolower(static_cast<UChar32>(letter)));
}

char32_t capitalLetter(char32_t letter) {
    return static_cast<char32_t>(u_toupper(static_cast<UChar32>(letter)));
}

namespace {

std::string inPlainLetters(std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    static const std::unique_ptr<icu::Transliterator> plain(
        icu::Transliterator::createInstance("Latin-ASCII", UTRANS_FORWARD, error));
    if (!plain) return std::string(text);
    icu::UnicodeString letters =
        icu::UnicodeString::fromUTF8({text.data(), static_cast<std::int32_t>(text.size())});
    plain->transliterate(letters);
    std::string result;
    return letters.toUTF8String(result);
}

// Each is asked for once: the names of a long list are looked through with each key.
const std::string& plainLetter(char32_t letter, std::string_view written) {
    static std::unordered_map<char32_t, std::string> known;
    const auto [place, isNew] = known.try_emplace(letter);
    if (isNew) place->second = inPlainLetters(written);
    return place->second;
}

bool isMark(char32_t character) {
    return U_GET_GC_MASK(static_cast<UChar32>(character)) & U_GC_M_MASK;
}

}  // namespace

std::string withoutAccents(std::string_view text) {
    std::string plain;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view from = rest;
        const char32_t letter = ascii::readCharacter(rest);
        const std::string_view written = from.substr(0, from.size() - rest.size());
        if (!letter || isMark(letter)) return inPlainLetters(text);  // a mark belongs to the letter before it
        if (letter < 0x80)
            plain += written;
        else
            plain += plainLetter(letter, written);
    }
    return plain;
}

// Only Latin letters lose them; the names of a long list are looked through with each key.
static bool mayHaveAccent(char byte) {
    constexpr std::uint8_t kFirst = 0xC3, kLast = 0xCD, kRare = 0xE1;
    const auto lead = static_cast<std::uint8_t>(byte);
    return (lead >= kFirst && lead <= kLast) || lead == kRare;
}

std::optional<FoundName> findWithoutAccents(std::string_view typed, std::string_view name) {
    const auto found = [](std::string_view sought, std::string_view text) -> std::optional<FoundName> {
        const std::size_t place = text.find(sought);
        if (place == text.npos) return std::nullopt;
        return FoundName{place, text.size() == sought.size()};
    };
    if (std::ranges::none_of(name, mayHaveAccent)) return found(typed, name);
    for (std::string_view rest = typed; !rest.empty();) {
        const std::string_view from = rest;
        ascii::readCharacter(rest);
        const std::string_view letter = from.substr(0, from.size() - rest.size());
        if (letter.size() > 1 && name.find(letter) == name.npos) return std::nullopt;
    }
    return found(withoutAccents(typed), withoutAccents(name));
}

bool isLetter(char32_t character) {
    return u_isalpha(static_cast<UChar32>(character));
}

int digitOf(char32_t character) {
    return u_charDigitValue(static_cast<UChar32>(character));
}

bool isBlankOfAnyWidth(char32_t character) {
    return u_charType(static_cast<UChar32>(character)) == U_SPACE_SEPARATOR;
}

bool isUnseen(char32_t character) {
    return u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool endsFromRight(std::string_view text) {
    bool isFromRight = false;
    while (!text.empty()) {
        const UCharDirection direction = u_charDirection(static_cast<UChar32>(ascii::readCharacter(text)));
        if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) isFromRight = true;
        if (direction == U_LEFT_TO_RIGHT) isFromRight = false;
    }
    return isFromRight;
}

bool isCurrencySign(std::string_view text) {
    constexpr std::u32string_view kParts = U"¢￠₥₰";
    if (text.empty()) return false;
    const char32_t character = ascii::readCharacter(text);
    return text.empty() && kParts.find(character) == kParts.npos &&
           u_charType(static_cast<UChar32>(character)) == U_CURRENCY_SYMBOL;
}

bool isCurrencyCode(std::string_view text) {
    const std::u16string code(text.begin(), text.end());
    UErrorCode error = U_ZERO_ERROR;
    return ucurr_isAvailable(code.c_str(), U_DATE_MIN, U_DATE_MAX, &error);
}

}  // namespace zve
