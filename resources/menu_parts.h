// What menus are put together from.
#pragma once

#include <algorithm>
#include <array>

#include "win32/menus.h"

constexpr MenuItemTemplate Separator(int depth) {
    return {depth, "", 0, 0};
}
template <std::size_t... Counts>
constexpr auto Joined(const std::array<MenuItemTemplate, Counts>&... parts) {
    std::array<MenuItemTemplate, (Counts + ...)> items;
    auto end = items.begin();
    ((end = std::ranges::copy(parts, end).out), ...);
    return items;
}
