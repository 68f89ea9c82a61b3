/*
 * Checks the texts of the menu resources without opening a window. Two tests walk all menus from
 * the painter's to the preview's and look at every item; the other looks up single commands and
 * compares their texts and shortcuts with the accelerator table.
 */
#include "resources/menus.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "ascii/ascii.h"
#include "host/commands.h"
#include "resources/resources.h"
#include "win32/menus.h"
#include "win32/window.h"

namespace {

std::string_view TextIn(unsigned menu, unsigned command) {
    const auto items = zvResources()->menu(menu)->items;
    // The result of the search is used unchecked, so the command has to be in the menu.
    return std::ranges::find(items, command, &MenuItemTemplate::id)->text;
}

TEST(MenusTest, EveryCommandHasAText) {
    // Not every number in this range has to be a menu; those without one are skipped.
    for (unsigned id = menus::kPainter; id <= menus::kPreview; ++id)
        if (const MenuTemplate* menu = zvResources()->menu(id)) {
            // Items with the id 0 run no command and may lack a text.
            for (const MenuItemTemplate& item : menu->items)
                EXPECT_TRUE(!item.id || !item.text.empty()) << "menu " << id << ", command " << item.id;
        }
}

TEST(MenusTest, ShowTheKeysThatRunTheirCommands) {
    EXPECT_EQ(TextIn(menus::kPainter, IDM_SELECT_ABOVE), "Select &Above\tCtrl+Up Arrow");
    EXPECT_EQ(TextIn(menus::kPainter, IDM_FIND_PREVIOUS), "Find Previous\tShift+F3");
    EXPECT_EQ(TextIn(menus::kControl, IDM_DELETE), "&Delete\tDel");
    EXPECT_EQ(TextIn(menus::kRun, IDM_RETRIEVE), "&Retrieve\tCtrl+R");
    // Del deletes characters in a text box: it is no shortcut of the frame's.
    const auto keys = zvResources()->accelerators(menus::kPainter);
    EXPECT_EQ(std::ranges::count(keys, VK_DELETE, &AcceleratorEntry::key), 0);
    EXPECT_EQ(std::ranges::count(keys, IDM_FIND_NEXT, &AcceleratorEntry::command), 1);
}

// Items of one popup that share a letter aren't chosen by it, only looked at in turn.
TEST(MenusTest, EachLetterChoosesOneItem) {
    for (unsigned id = menus::kPainter; id <= menus::kPreview; ++id) {
        const MenuTemplate* menu = zvResources()->menu(id);
        if (!menu) continue;
        std::vector<std::string> letters(1);  // of the popups that are open, by depth
        for (const MenuItemTemplate& item : menu->items) {
            // Coming back from a popup at depth 1 to an item at depth 0 cuts the list to one
            // entry: the popup's letters are forgotten, those of its parent stay.
            letters.resize(static_cast<std::size_t>(item.depth) + 1);
            const std::size_t mark = item.text.find('&');
            if (mark != std::string_view::npos) {
                const char letter = ascii::toLower(item.text.at(mark + 1));
                EXPECT_EQ(letters.back().find(letter), std::string::npos)
                    << "menu " << id << ": " << item.text;
                letters.back() += letter;
            }
            // An empty entry for the popup that this item may open; a next item of the same depth
            // cuts it off again.
            letters.emplace_back();
        }
    }
}

}  // namespace
