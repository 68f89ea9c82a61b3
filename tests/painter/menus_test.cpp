#include "resources/menus.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "host/commands.h"
#include "resources/resources.h"
#include "win32/menus.h"
#include "win32/window.h"

namespace {

std::string_view TextIn(unsigned menu, unsigned command) {
    const auto items = zvResources()->menu(menu)->items;
    return std::ranges::find(items, command, &MenuItemTemplate::id)->text;
}

TEST(MenusTest, EveryCommandHasAText) {
    for (unsigned id = menus::kPainter; id <= menus::kPreview; ++id)
        if (const MenuTemplate* menu = zvResources()->menu(id)) {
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

}  // namespace
