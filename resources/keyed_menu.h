// Menus that show the keys that run their commands.
#pragma once

#include <deque>
#include <span>
#include <string>
#include <vector>

#include "win32/menus.h"

struct KeyedMenu {
    std::deque<std::string> texts;  // with the names of their keys
    std::vector<MenuItemTemplate> items;
    MenuTemplate menu;
};
KeyedMenu WithKeys(std::span<const MenuItemTemplate> items, std::span<const AcceleratorEntry> keys);
