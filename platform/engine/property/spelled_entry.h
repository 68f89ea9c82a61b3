// What people mean who type letters where entries are chosen and no text is written.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/property/letters.h"

namespace zve {

// The first entry that begins so, looked for from `first` on and round to the others. Whoever types a whole
// word doesn't mean a longer one; `spelled` is no word yet while it is a letter that leads from entry to
// entry. Accents may be left out where no other entry has the very letters.
template <class NameOf>
std::optional<std::size_t> spelledEntry(std::string_view spelled, bool isWord, std::size_t first,
                                        std::size_t count, const NameOf& nameOf) {
    enum class Fit : std::uint8_t { None, BeginsWithoutAccents, Begins, IsWithoutAccents };
    const std::string typed = asLookedFor(spelled);
    std::optional<std::size_t> found;
    Fit best = Fit::None;
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t entry = (first + i) % count;
        const std::string name = asLookedFor(nameOf(entry));
        if (isWord && name == typed) return entry;
        const std::optional<FoundName> match = findWithoutAccents(typed, name);
        const Fit fit = !match || match->place    ? Fit::None
                        : isWord && match->isAll  ? Fit::IsWithoutAccents
                        : name.starts_with(typed) ? Fit::Begins
                                                  : Fit::BeginsWithoutAccents;
        if (fit > best) found = entry, best = fit;
    }
    return found;
}

}  // namespace zve
