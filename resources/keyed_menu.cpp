#include "resources/keyed_menu.h"

#include <algorithm>

#include "win32/window.h"

namespace {

std::string NameOf(int key) {
    switch (key) {
        case VK_LEFT:
            return "Left Arrow";
        case VK_RIGHT:
            return "Right Arrow";
        case VK_UP:
            return "Up Arrow";
        case VK_DOWN:
            return "Down Arrow";
        case VK_DELETE:
            return "Del";
        default:
            const bool isFunctionKey = key >= VK_F1 && key <= VK_F12;
            return isFunctionKey ? "F" + std::to_string(key - VK_F1 + 1)
                                 : std::string(1, static_cast<char>(key));
    }
}

std::string NameOf(const AcceleratorEntry& key) {
    return std::string(key.control ? "Ctrl+" : "") + (key.alt ? "Alt+" : "") + (key.shift ? "Shift+" : "") +
           NameOf(key.key);
}

}  // namespace

KeyedMenu WithKeys(std::span<const MenuItemTemplate> items, std::span<const AcceleratorEntry> keys) {
    KeyedMenu made;
    made.items.assign(items.begin(), items.end());
    for (MenuItemTemplate& item : made.items) {
        const auto key = std::ranges::find(keys, item.id, &AcceleratorEntry::command);
        if (!item.id || key == keys.end()) continue;
        item.text = made.texts.emplace_back(std::string(item.text) + '\t' + NameOf(*key));
    }
    made.menu = {made.items};
    return made;
}
