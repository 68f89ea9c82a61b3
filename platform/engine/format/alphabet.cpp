#include "engine/format/alphabet.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <utility>

#include "engine/format/letter_places.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

struct Alphabet {
    std::string language;
    std::unique_ptr<const LetterPlaces> places;  // once something is sorted
};

Alphabet& alphabet() {
    static Alphabet alphabet;
    return alphabet;
}

const LetterPlaces& currentPlaces() {
    auto& [language, places] = alphabet();
    if (!places) places = std::make_unique<const LetterPlaces>(language);
    return *places;
}

// Thai writes these vowels before the consonant that they follow.
bool isEarlyVowel(char32_t letter) {
    return letter >= 0xE40 && letter <= 0xE44;
}
bool isThaiConsonant(char32_t letter) {
    return letter >= 0xE01 && letter <= 0xE2E;
}

class Letters {
  public:
    Letters(std::string_view text, std::size_t at, const LetterPlaces& places)
        : text_(text), at_(at), places_(places) {}
    // The place of the next letter; 0 at the end.
    std::uint32_t next() {
        if (waiting_) return std::exchange(waiting_, 0);
        while (at_ < text_.size()) {
            if (const std::uint32_t pair = takePair()) return pair;
            const char32_t letter = read();
            if (isEarlyVowel(letter) && isThaiConsonant(Letters(*this).read())) {
                waiting_ = places_.of(letter);
                return places_.of(read());
            }
            if (const std::uint32_t place = places_.of(letter)) return place;
        }
        return 0;
    }
    // The next character as it stands.
    char32_t read() {
        if (at_ == text_.size()) return 0;
        const auto first = static_cast<unsigned char>(text_[at_++]);
        if (first < 0x80) return first;
        char32_t letter = first & (0x7FU >> std::countl_one(first));
        while (at_ < text_.size() && continuesCharacter(text_[at_]))
            letter = letter << 6 | (static_cast<unsigned char>(text_[at_++]) & 0x3FU);
        return letter;
    }

  private:
    std::uint32_t takePair() {
        if ((text_[at_] & 0x80) || places_.isPlain(text_[at_]) || at_ + 1 == text_.size()) return 0;
        const std::uint32_t pair = places_.ofPair(text_[at_], text_[at_ + 1]);
        if (pair) at_ += 2;
        return pair;
    }

    std::string_view text_;
    std::size_t at_;
    const LetterPlaces& places_;
    std::uint32_t waiting_ = 0;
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
    const LetterPlaces& places = currentPlaces();
    std::size_t at = firstDifference(left, right);
    const auto isPair = [&] { return at > 0 && !(left[at - 1] & 0x80) && !places.isPlain(left[at - 1]); };
    if (at < left.size() && at < right.size() && !isPair()) {
        // Nearly always two plain letters decide.
        const char a = toLower(left[at]), b = toLower(right[at]);
        const bool arePlain = !((a | b) & 0x80) && places.isPlain(left[at]) && places.isPlain(right[at]);
        if (arePlain && a != b) return a <=> b;
    }
    while (at > 0 && ((at < left.size() && continuesCharacter(left[at])) ||
                      (at < right.size() && continuesCharacter(right[at]))))
        --at;
    while (isPair()) --at;
    constexpr std::size_t kVowel = 3;
    if (at >= kVowel && isEarlyVowel(Letters(left, at - kVowel, places).read())) at -= kVowel;
    Letters lefts(left, at, places), rights(right, at, places);
    for (std::uint32_t a = 1, b = 1; a && b;) {
        a = lefts.next(), b = rights.next();
        if (a != b) return a <=> b;
    }
    return left <=> right;
}

void useAlphabetOf(std::string_view language) {
    if (alphabet().language != language) alphabet() = {std::string(language), nullptr};
}

}  // namespace zve
