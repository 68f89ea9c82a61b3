// Which command stands for which value of a control, by that value: for showing it and for choosing it.
#pragma once

#include <algorithm>
#include <optional>
#include <span>

namespace choices {

constexpr unsigned kAlignments[] = {1092, 1096, 1094, 1098};  // left, right, centred, justified
constexpr unsigned kBorders[] = {1760, 1766, 1764, 1772, 1762, 1770, 1768};
constexpr unsigned kSlidesAbove[] = {1812, 1804, 1806};  // as PZV_SLIDEUP

// The first one for a value that none stands for.
constexpr unsigned CommandOf(std::span<const unsigned> commands, int value) {
    const bool known = value >= 0 && value < std::ssize(commands);
    return commands[known ? static_cast<std::size_t>(value) : 0];
}
constexpr std::optional<int> ValueOf(std::span<const unsigned> commands, unsigned command) {
    const auto found = std::ranges::find(commands, command);
    if (found == commands.end()) return std::nullopt;
    return static_cast<int>(found - commands.begin());
}

}  // namespace choices
