// Which command stands for which value of a control, by that value: for showing it and for choosing it.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <span>

#include "host/commands.h"
#include "painter/object/borders.h"

namespace choices {

constexpr unsigned kAlignments[] = {IDM_ALIGN_LEFT, IDM_ALIGN_RIGHT, IDM_ALIGN_CENTER,
                                    IDM_ALIGN_JUSTIFY};  // left, right, centred, justified
constexpr auto kBorders = [] {
    std::array<unsigned, std::size(PZV_BORDERS)> commands{};
    std::ranges::transform(PZV_BORDERS, commands.begin(), &PZV_BORDER::command);
    return commands;
}();
constexpr unsigned kSlidesAbove[] = {IDM_NO_SLIDE_ABOVE, IDM_SLIDE_ALL_ABOVE,
                                     IDM_SLIDE_DIRECT_ABOVE};  // as PZV_SLIDEUP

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
