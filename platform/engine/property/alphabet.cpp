#include <unicode/localpointer.h>
#include <unicode/uchar.h>
#include <unicode/ucol.h>
#include <unicode/uset.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <memory>

#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

std::size_t firstDifference(std::string_view left, std::string_view right) {
    const std::size_t common = std::min(left.size(), right.size());
    std::size_t at = 0;
    for (std::uint64_t a = 0, b = 0; at + sizeof a <= common; at += sizeof a) {
        std::memcpy(&a, left.data() + at, sizeof a);
        std::memcpy(&b, right.data() + at, sizeof b);
        if (a != b && std::endian::native == std::endian::little)
            return at + static_cast<std::size_t>(std::countr_zero(a ^ b)) / 8;
        if (a != b) break;
    }
    while (at < common && left[at] == right[at]) ++at;
    return at;
}

// Nearly always two letters of ASCII decide, which are worth the same wherever they stand: that is known
// beforehand. All else is left to ICU.
class Alphabet {
  public:
    explicit Alphabet(const std::string& locale);

    std::strong_ordering compare(std::string_view left, std::string_view right) const {
        const std::size_t at = firstDifference(left, right);
        if (at == left.size() && at == right.size()) return std::strong_ordering::equal;
        const int a = placeAt(left, at), b = placeAt(right, at);
        if (a && b && a != b) return a <=> b;
        UErrorCode error = error_;
        const auto length = [](std::string_view text) { return static_cast<std::int32_t>(text.size()); };
        const int order = ucol_strcollUTF8(collator_.getAlias(), left.data(), length(left), right.data(),
                                           length(right), &error);
        return order ? order <=> 0 : left <=> right;
    }

  private:
    // 0 when only ICU knows.
    int placeAt(std::string_view text, std::size_t at) const {
        constexpr int kEnd = 1;
        constexpr unsigned char kFirstAccent = 0xCA;  // begins what could change the letter before it
        const auto byte = [=](std::size_t place) { return static_cast<unsigned char>(text[place]); };
        if (at == text.size()) return kEnd;
        return at + 1 < text.size() && byte(at + 1) >= kFirstAccent ? 0 : places_[byte(at)];
    }

    UErrorCode error_ = U_ZERO_ERROR;
    icu::LocalUCollatorPointer collator_;
    std::array<std::uint16_t, 0x100> places_{};
};

Alphabet::Alphabet(const std::string& locale) : collator_(ucol_open(locale.c_str(), &error_)) {
    UErrorCode error = error_;
    for (char16_t letter = 1; letter < 0x80 && U_SUCCESS(error); ++letter) {
        std::array<std::uint8_t, 8> key{};
        constexpr std::uint8_t kEndOfLevel = 1;
        ucol_getSortKey(collator_.getAlias(), &letter, 1, key.data(), key.size());
        if (key[0] > kEndOfLevel)
            places_[letter] = static_cast<std::uint16_t>(key[0] << 8 | (key[1] > kEndOfLevel ? key[1] : 0));
    }
    // Such as the Czech "ch", which stands behind "h".
    const icu::LocalUSetPointer joined(uset_openEmpty());
    ucol_getContractionsAndExpansions(collator_.getAlias(), joined.getAlias(), nullptr, false, &error);
    for (int i = 0; i < uset_getItemCount(joined.getAlias()); ++i) {
        std::array<char16_t, 32> text{};
        int first = 0, last = 0;
        const int length =
            uset_getItem(joined.getAlias(), i, &first, &last, text.data(), text.size(), &error);
        for (int at = 0; at + 1 < length; ++at) {
            const char16_t letter = text[at], next = text[at + 1];
            if (!u_isdefined(letter) || (next >= 0x80 && !u_isalpha(next))) continue;
            if (letter < 0x80) places_[letter] = 0;
            if (next < 0x80) places_[next] = 0;
        }
    }
}

struct Current {
    std::string locale;
    std::unique_ptr<const Alphabet> alphabet;  // once something is sorted
};
Current& current() {
    static Current current;
    return current;
}

}  // namespace

std::strong_ordering compareInAlphabet(std::string_view left, std::string_view right) {
    auto& [locale, alphabet] = current();
    if (!alphabet) alphabet = std::make_unique<const Alphabet>(locale);
    return alphabet->compare(left, right);
}

void useAlphabetOf(std::string_view locale) {
    if (current().locale != locale) current() = {std::string(locale), nullptr};
}

}  // namespace zve
