// The menus of the window in which objects run outside of a painter. The host puts its own items round them.
#include <algorithm>
#include <array>

#include "resources/tables.h"

namespace {

constexpr MenuItemTemplate separator(int depth) {
    return {depth, "", 0, 0};
}
template <std::size_t... Counts>
constexpr auto joined(const std::array<MenuItemTemplate, Counts>&... parts) {
    std::array<MenuItemTemplate, (Counts + ...)> items;
    auto end = items.begin();
    ((end = std::ranges::copy(parts, end).out), ...);
    return items;
}

constexpr MenuItemTemplate runMenu[] = {
    {0, "&File"},
    {1, "&Save Changes to Database", 1996, 1996},
    {1, "Save &Rows As...", 5018},
    {1, "Save Report &As...", 5031},
    separator(1),
    {1, "&Print...\tCtrl+P", 2016},
    {1, "Print Pre&view", 5023},
    {1, "Print Preview R&ulers", 5026},
    {1, "Print Preview &Zoom...", 5024},
    {1, "Sen&d...", 5032},
    {1, "Return to Zevoform Painter", 2138, 2138},

    {0, "&Edit"},
    {1, "C&opy\tCtrl+C", 1262, 1262},
    {1, "C&lear", 5002},
    {1, "Cu&t\tCtrl+X", 1260, 1260},
    {1, "&Paste\tCtrl+V", 1264, 1264},
    separator(1),
    {1, "Find...\tCtrl+F", 20001},
    {1, "Find Next\tF3", 20002},
    {1, "Find Previous\tShift+F3", 20003},
    {1, "Replace...", 20008},

    {0, "&Design"},
    {1, "&Crosstab...", 5033},
    {1, "&Zoom...", 5020},
    {1, "&Header/Footer", 5036},

    {0, "&Rows"},
    {1, "I&nsert", 1546, 1546},
    {1, "&Delete", 1266, 1934},
    {1, "&Update", 5039},
    {1, "&Import...", 2014},
    separator(1),
    {1, "&Retrieve\tCtrl+R", 1994, 1994},
    {1, "D&escribed...", 5001},
    {1, "&Filter...", 5008},
    {1, "&Sort...", 5019},
    separator(1),
    {1, "&First Page", 2000, 2000},
    {1, "&Prior Page", 2004, 2004},
    {1, "&Next Page", 2002, 2002},
    {1, "&Last Page", 2006, 2006},
};
constexpr MenuItemTemplate reportMenu[] = {
    {0, "&File"},
    {1, "Save &Rows As...", 5018},
    {1, "Save Report &As...", 5031},
    separator(1),
    {1, "&Print...\tCtrl+P", 2016},
    {1, "Print Preview R&ulers", 5026},
    {1, "Print Preview &Zoom...", 5024},
    {1, "Pr&inter Setup...", 103},
    {1, "Sen&d...", 5032},

    {0, "&Design"},
    {1, "&Crosstab...", 5033},
    {1, "&Zoom...", 5020},
    {1, "Header/&Footer", 5036},

    {0, "&Rows"},
    {1, "&Import...", 2014},
    {1, "&Retrieve\tCtrl+R", 1994, 1994},
    {1, "&Filter...", 5008},
    {1, "&Sort...", 5019},
};
constexpr MenuItemTemplate viewerMenu[] = {
    {0, "&File"},
    {1, "&Open...", 5029},
    {1, "Save &Rows As...", 5018},
    {1, "Save Report &As...", 5031},
    separator(1),
    {1, "&Print...", 2016},
    {1, "Print Pre&view", 5023},
    {1, "Print Preview R&ulers", 5026},
    {1, "Print Preview &Zoom...", 5024},
    {1, "Pr&inter Setup...", 103},

    {0, "&Edit"},
    {1, "C&opy\tCtrl+C", 1262, 1262},

    {0, "&Design"},
    {1, "&Crosstab...", 5033},
    {1, "&Zoom...", 5020},

    {0, "&Rows"},
    {1, "D&escribed...", 5001},
    {1, "&Filter...", 5008},
    {1, "&Retrieve\tCtrl+R", 1994, 1994},
    {1, "&Sort...", 5019},
};
constexpr std::array textFilePart = {
    MenuItemTemplate{0, "&File"},
    MenuItemTemplate{1, "&Save Changes to Database", 1996, 1996},
};
constexpr std::array textReportFilePart = {MenuItemTemplate{0, "&File"}};
constexpr std::array textMiddle = {
    MenuItemTemplate{1, "Save &Rows As...", 5018},
    separator(1),
    MenuItemTemplate{1, "&Print...\tCtrl+P", 2016},
    MenuItemTemplate{1, "Print Pre&view", 5023},
    MenuItemTemplate{1, "Pr&inter Setup...", 103},

    MenuItemTemplate{0, "&Edit"},
    MenuItemTemplate{1, "&Undo", 5037},
    separator(1),
    MenuItemTemplate{1, "C&opy\tCtrl+C", 1262, 1262},
    MenuItemTemplate{1, "C&lear", 5002},
    MenuItemTemplate{1, "Cu&t\tCtrl+X", 1260, 1260},
    MenuItemTemplate{1, "&Paste\tCtrl+V", 1264, 1264},

    MenuItemTemplate{0, "&Design"},
    MenuItemTemplate{1, "&Header/Footer", 5036},

    MenuItemTemplate{0, "&Rows"},
};
constexpr std::array textRowItems = {
    MenuItemTemplate{1, "I&nsert", 1546, 1546},
    MenuItemTemplate{1, "&Delete", 1266, 1934},
    MenuItemTemplate{1, "&Update", 5039},
    MenuItemTemplate{1, "D&escribed...", 5001},
};
constexpr std::array textEnd = {
    MenuItemTemplate{1, "&Import...", 2014},
    MenuItemTemplate{1, "&Retrieve\tCtrl+R", 1994, 1994},
    MenuItemTemplate{1, "&Filter...", 5008},
    MenuItemTemplate{1, "&Sort...", 5019},
    separator(1),
    MenuItemTemplate{1, "&First Page", 2000, 2000},
    MenuItemTemplate{1, "&Prior Page", 2004, 2004},
    MenuItemTemplate{1, "&Next Page", 2002, 2002},
    MenuItemTemplate{1, "&Last Page", 2006, 2006},
};
constexpr auto textMenu = joined(textFilePart, textMiddle, textRowItems, textEnd);
constexpr auto textReportMenu = joined(textReportFilePart, textMiddle, textEnd);

struct Menu {
    unsigned id;
    MenuTemplate menu;
};
constexpr Menu menus[] = {
    {5000, {runMenu}},  {5027, {reportMenu}},     {5030, {viewerMenu}},
    {5035, {textMenu}}, {5038, {textReportMenu}},
};

constexpr AcceleratorEntry runKeys[] = {
    {.key = 'C', .control = true, .command = 1262},      {.key = 'X', .control = true, .command = 1260},
    {.key = 'V', .control = true, .command = 1264},      {.key = 'P', .control = true, .command = 2016},
    {.key = 'F', .control = true, .command = 20001},     {.key = VK_F1 + 2, .command = 20002},
    {.key = VK_F1 + 2, .shift = true, .command = 20003}, {.key = 'R', .control = true, .command = 1994},
};

}  // namespace

const MenuTemplate* resourceRunMenu(unsigned id) {
    const auto found = std::ranges::find(menus, id, &Menu::id);
    return found == std::end(menus) ? nullptr : &found->menu;
}

std::span<const AcceleratorEntry> resourceRunKeys(unsigned id) {
    if (id != 5000) return {};
    return runKeys;
}
