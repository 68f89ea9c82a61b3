#include "engine/format/alphabet.h"

#include <wctype.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>

#include "engine/property/letter_case.h"

namespace zve {
namespace {

struct Accented {
    char32_t letter;
    std::u32string_view forms;
};
constexpr Accented kAccented[] = {
    {U'a', U"àáâãäåæāăąǎǟǡǣǻǽȁȃȧḁạảấầẩẫậắằẳẵặ"},
    {U'b', U"ḃḅḇ"},
    {U'c', U"çćĉċčḉ"},
    {U'd', U"ðďđḋḍḏḑḓ"},
    {U'e', U"èéêëēĕėęěȅȇȩḕḗḙḛḝẹẻẽếềểễệ"},
    {U'f', U"ḟ"},
    {U'g', U"ĝğġģǧǵḡ"},
    {U'h', U"ĥħȟḣḥḧḩḫẖ"},
    {U'i', U"ìíîïĩīĭįıĳǐȉȋḭḯỉị"},
    {U'j', U"ĵǰ"},
    {U'k', U"ķĸǩḱḳḵ"},
    {U'l', U"ĺļľŀłḷḹḻḽ"},
    {U'm', U"ḿṁṃ"},
    {U'n', U"ñńņňŉŋǹṅṇṉṋ"},
    {U'o', U"òóôõöøōŏőœơǒǫǭǿȍȏȫȭȯȱṍṏṑṓọỏốồổỗộớờởỡợ"},
    {U'p', U"ṕṗ"},
    {U'r', U"ŕŗřȑȓṙṛṝṟ"},
    {U's', U"ßśŝşšșṡṣṥṧṩ"},
    {U't', U"þţťŧțṫṭṯṱẗ"},
    {U'u', U"ùúûüũūŭůűųưǔǖǘǚǜȕȗṳṵṷṹṻụủứừửữự"},
    {U'v', U"ṽṿ"},
    {U'w', U"ŵẁẃẅẇẉẘ"},
    {U'x', U"ẋẍ"},
    {U'y', U"ýÿŷȳẏẙỳỵỷỹ"},
    {U'z', U"źżžẑẓẕ"},
    {U'α', U"ά"},
    {U'ε', U"έ"},
    {U'η', U"ή"},
    {U'ι', U"ΐίϊ"},
    {U'ο', U"ό"},
    {U'υ', U"ΰϋύ"},
    {U'ω', U"ώ"},
    {U'е', U"ѐё"},
};

// For each letter the one in whose place it stands.
using Places = std::array<char16_t, 0x1F00>;

Places makePlaces() {
    Places places{};
    const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    for (char32_t letter = 0; letter < places.size(); ++letter)
        places[letter] =
            static_cast<char16_t>(locale ? towlower_l(static_cast<wint_t>(letter), locale) : letter);
    if (locale) freelocale(locale);
    const Places lower = places;
    for (const Accented& accented : kAccented)
        for (const char32_t form : accented.forms)
            for (char32_t letter = 0; letter < places.size(); ++letter)
                if (lower[letter] == form) places[letter] = static_cast<char16_t>(accented.letter);
    return places;
}

class Letters {
  public:
    Letters(std::string_view text, std::size_t at) : text_(text), at_(at) {}
    // 0 at the end.
    char32_t next() {
        char32_t letter = 0;
        do {
            if (at_ == text_.size()) return 0;
            letter = read();
        } while (letter >= 0x300 && letter < 0x370);  // accents that stand for themselves
        static const Places places = makePlaces();
        return letter < places.size() ? places[letter] : letter;
    }

  private:
    char32_t read() {
        const auto first = static_cast<unsigned char>(text_[at_++]);
        if (first < 0x80) return first;
        char32_t letter = first & (0x7FU >> std::countl_one(first));
        while (at_ < text_.size() && continuesCharacter(text_[at_]))
            letter = letter << 6 | (static_cast<unsigned char>(text_[at_++]) & 0x3FU);
        return letter;
    }

    std::string_view text_;
    std::size_t at_;
};

std::size_t firstDifference(std::string_view left, std::string_view right) {
    const std::size_t common = std::min(left.size(), right.size());
    std::size_t at = 0;
    for (std::uint64_t a = 0, b = 0; at + sizeof a <= common; at += sizeof a) {
        std::memcpy(&a, left.data() + at, sizeof a);
        std::memcpy(&b, right.data() + at, sizeof b);
        if (a != b) break;
    }
    while (at < common && left[at] == right[at]) ++at;
    return at;
}

}  // namespace

std::strong_ordering compareInAlphabet(std::string_view left, std::string_view right) {
    std::size_t at = firstDifference(left, right);
    if (at < left.size() && at < right.size()) {
        // Nearly always two plain letters decide.
        const char a = toLower(left[at]), b = toLower(right[at]);
        if (!((a | b) & 0x80) && a != b) return a <=> b;
    }
    while (at > 0 && ((at < left.size() && continuesCharacter(left[at])) ||
                      (at < right.size() && continuesCharacter(right[at]))))
        --at;
    Letters lefts(left, at), rights(right, at);
    for (char32_t a = 1, b = 1; a && b;) {
        a = lefts.next(), b = rights.next();
        if (a != b) return a <=> b;
    }
    return left <=> right;
}

}  // namespace zve
