// What a damaged file, or somebody with bad intentions, does to a text.
#pragma once

#include <cstdlib>
#include <random>
#include <span>
#include <string>
#include <string_view>

// Makes one random edit per call of damage(). Draws come from one generator, so a failure can be
// repeated with the same seed, pieces, texts and order of calls, given the same standard library.
// The pieces are only viewed: their array must outlive this object.
class Damage {
  public:
    Damage(unsigned seed, std::span<const std::string_view> pieces) : random_(seed), pieces_(pieces) {}

    // From 0 up to limit - 1, as the distribution includes both ends: below(4) gives 0 to 3. The
    // limit must be at least 1, for 0 would wrap around to the largest std::size_t.
    std::size_t below(std::size_t limit) {
        return std::uniform_int_distribution<std::size_t>(0, limit - 1)(random_);
    }

    // Needs at least one choice, and returns a reference into the choices, which have to outlive
    // its use.
    template <typename Choices>
    const auto& oneOf(const Choices& choices) {
        return choices[below(std::size(choices))];
    }

    void damage(std::string& text) {
        // One more than the size, so that an empty text works too and the end itself can be drawn.
        // Anything beyond the end would make erase, insert and replace throw.
        const std::size_t at = below(text.size() + 1);
        // About one in four edits may span the whole text; the others take 0 to 11 characters.
        // Running past the end is fine, since the string functions cut the length there.
        const std::size_t length = below(below(4) == 0 ? text.size() + 1 : 12);
        switch (below(5)) {
            case 0:
                text.erase(at, length);
                break;
            case 1:
                text.insert(at, oneOf(pieces_));
                break;
            case 2:
                // Repeats a part of the text elsewhere. It is copied out first, so the insertion
                // doesn't move what is being read.
                text.insert(at, std::string(text, below(text.size() + 1), length));
                break;
            case 3:
                text.replace(at, length, oneOf(pieces_));
                break;
            default:
                // Any byte may come, also zero or a broken piece of UTF-8. At the end there is no
                // character to overwrite, and the text stays as it is.
                if (at < text.size()) text[at] = char(below(256));
        }
    }

  private:
    std::mt19937 random_;
    std::span<const std::string_view> pieces_;
};

// A number from the environment, such as how many rounds to go.
inline unsigned setting(const char* name, unsigned otherwise) {
    const char* text = std::getenv(name);
    // Only a variable that isn't set gives the default: one without a leading number counts as 0.
    return text ? unsigned(std::atoi(text)) : otherwise;
}

// What means something within the source of an object.
constexpr std::string_view kPiecesOfObjects[] = {"\"",
                                                 "~t",
                                                 "(",
                                                 ")",
                                                 "=",
                                                 "-1",
                                                 "2147483647",
                                                 "-2147483648",
                                                 "99999999 ",
                                                 "band=x ",
                                                 "id=0 ",
                                                 "id=77 ",
                                                 "name=a ",
                                                 "level=0 ",
                                                 "processing=",
                                                 "units=3 ",
                                                 "height=\"-5\" ",
                                                 "group(",
                                                 "column=(",
                                                 "x=\"1e9\" ",
                                                 "\xC3",
                                                 "ddzv.name=",
                                                 "rows_per_detail=9 ",
                                                 "height.autosize=yes ",
                                                 "graphtype=\"99\" ",
                                                 "font.height=\"-9999\" "};
