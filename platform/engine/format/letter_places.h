// In which order the letters of a language stand. Å is an A to a German, and the third letter from the end to
// a Swede.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

namespace zve {

class LetterPlaces {
  public:
    explicit LetterPlaces(std::string_view language);  // as in "sv"

    // The same for capitals and small letters; 0 for what only marks another letter.
    std::uint32_t of(char32_t letter) const {
        return letter < places_.size() ? places_[letter] : std::uint32_t{letter} << kRoom;
    }
    // Of two letters that stand together for one; else 0.
    std::uint32_t ofPair(char first, char second) const;
    // Whether the character stands where computers have it, and begins no pair.
    bool isPlain(char ascii) const { return isPlain_[static_cast<unsigned char>(ascii) & 0x7F]; }

  private:
    static constexpr int kRoom = 8;  // for letters that a language puts behind another one
    struct Pair {
        char first, second;
        std::uint32_t place;
    };
    using Places = std::array<std::uint32_t, 0x3100>;
    void put(std::u32string_view order, Places& own);
    void putItem(std::u32string_view item, std::uint32_t place, Places& own);

    Places places_{};
    std::vector<Pair> pairs_;
    std::array<bool, 0x80> isPlain_{};
};

}  // namespace zve
