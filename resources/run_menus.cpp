// The menus of the window in which objects run outside of a painter. The host puts its own items round them.
#include <map>

#include "host/commands.h"
#include "resources/keyed_menu.h"
#include "resources/menu_parts.h"
#include "resources/menus.h"
#include "resources/tables.h"

namespace {

constexpr MenuItemTemplate kRunMenu[] = {
    {0, "&File"},
    {1, "&Save Changes to Database", IDM_UPDATE, IDM_UPDATE},
    {1, "Save &Rows As...", IDM_RUN_SAVE_ROWS_AS},
    {1, "Save Report &As...", IDM_RUN_SAVE_REPORT_AS},
    Separator(1),
    {1, "&Print...", IDM_RUN_PRINT},
    {1, "Print Pre&view", IDM_RUN_PRINT_PREVIEW},
    {1, "Print Preview R&ulers", IDM_RUN_PREVIEW_RULERS},
    {1, "Print Preview &Zoom...", IDM_RUN_PREVIEW_ZOOM},
    {1, "Sen&d...", IDM_RUN_SEND},
    {1, "Return to Zevoform Painter", IDM_RETURN_TO_PAINTER, IDM_RETURN_TO_PAINTER},

    {0, "&Edit"},
    {1, "C&opy", IDM_COPY, IDM_COPY},
    {1, "C&lear", IDM_RUN_CLEAR},
    {1, "Cu&t", IDM_CUT, IDM_CUT},
    {1, "&Paste", IDM_PASTE, IDM_PASTE},
    Separator(1),
    {1, "Find...", IDM_FIND},
    {1, "Find Next", IDM_FIND_NEXT},
    {1, "Find Previous", IDM_FIND_PREVIOUS},
    {1, "Replace...", IDM_REPLACE},

    {0, "&Design"},
    {1, "&Crosstab...", IDM_RUN_CROSSTAB},
    {1, "&Zoom...", IDM_RUN_ZOOM},
    {1, "&Header/Footer", IDM_RUN_HEADER_FOOTER},

    {0, "&Rows"},
    {1, "I&nsert", IDM_ROW, IDM_ROW},
    {1, "&Delete", IDM_DELETE, IDM_DELETE_ROW},
    {1, "&Update", IDM_RUN_UPDATE},
    {1, "&Import...", IDM_IMPORT},
    Separator(1),
    {1, "&Retrieve", IDM_RETRIEVE, IDM_RETRIEVE},
    {1, "D&escribed...", IDM_RUN_DESCRIBED},
    {1, "&Filter...", IDM_RUN_FILTER},
    {1, "&Sort...", IDM_RUN_SORT},
    Separator(1),
    {1, "Firs&t Page", IDM_FIRST_PAGE, IDM_FIRST_PAGE},
    {1, "&Prior Page", IDM_PRIOR_PAGE, IDM_PRIOR_PAGE},
    {1, "Ne&xt Page", IDM_NEXT_PAGE, IDM_NEXT_PAGE},
    {1, "&Last Page", IDM_LAST_PAGE, IDM_LAST_PAGE},
};
constexpr MenuItemTemplate kReportMenu[] = {
    {0, "&File"},
    {1, "Save &Rows As...", IDM_RUN_SAVE_ROWS_AS},
    {1, "Save Report &As...", IDM_RUN_SAVE_REPORT_AS},
    Separator(1),
    {1, "&Print...", IDM_RUN_PRINT},
    {1, "Print Preview R&ulers", IDM_RUN_PREVIEW_RULERS},
    {1, "Print Preview &Zoom...", IDM_RUN_PREVIEW_ZOOM},
    {1, "Pr&inter Setup...", IDM_PRINTER_SETUP},
    {1, "Sen&d...", IDM_RUN_SEND},

    {0, "&Design"},
    {1, "&Crosstab...", IDM_RUN_CROSSTAB},
    {1, "&Zoom...", IDM_RUN_ZOOM},
    {1, "Header/&Footer", IDM_RUN_HEADER_FOOTER},

    {0, "&Rows"},
    {1, "&Import...", IDM_IMPORT},
    {1, "&Retrieve", IDM_RETRIEVE, IDM_RETRIEVE},
    {1, "&Filter...", IDM_RUN_FILTER},
    {1, "&Sort...", IDM_RUN_SORT},
};
constexpr MenuItemTemplate kViewerMenu[] = {
    {0, "&File"},
    {1, "&Open...", IDM_RUN_OPEN},
    {1, "Save &Rows As...", IDM_RUN_SAVE_ROWS_AS},
    {1, "Save Report &As...", IDM_RUN_SAVE_REPORT_AS},
    Separator(1),
    {1, "&Print...", IDM_RUN_PRINT},
    {1, "Print Pre&view", IDM_RUN_PRINT_PREVIEW},
    {1, "Print Preview R&ulers", IDM_RUN_PREVIEW_RULERS},
    {1, "Print Preview &Zoom...", IDM_RUN_PREVIEW_ZOOM},
    {1, "Pr&inter Setup...", IDM_PRINTER_SETUP},

    {0, "&Edit"},
    {1, "C&opy", IDM_COPY, IDM_COPY},

    {0, "&Design"},
    {1, "&Crosstab...", IDM_RUN_CROSSTAB},
    {1, "&Zoom...", IDM_RUN_ZOOM},

    {0, "&Rows"},
    {1, "D&escribed...", IDM_RUN_DESCRIBED},
    {1, "&Filter...", IDM_RUN_FILTER},
    {1, "&Retrieve", IDM_RETRIEVE, IDM_RETRIEVE},
    {1, "&Sort...", IDM_RUN_SORT},
};
constexpr std::array kTextFilePart = {
    MenuItemTemplate{0, "&File"},
    MenuItemTemplate{1, "&Save Changes to Database", IDM_UPDATE, IDM_UPDATE},
};
constexpr std::array kTextReportFilePart = {MenuItemTemplate{0, "&File"}};
constexpr std::array kTextMiddle = {
    MenuItemTemplate{1, "Save &Rows As...", IDM_RUN_SAVE_ROWS_AS},
    Separator(1),
    MenuItemTemplate{1, "&Print...", IDM_RUN_PRINT},
    MenuItemTemplate{1, "Print Pre&view", IDM_RUN_PRINT_PREVIEW},
    MenuItemTemplate{1, "Pr&inter Setup...", IDM_PRINTER_SETUP},

    MenuItemTemplate{0, "&Edit"},
    MenuItemTemplate{1, "&Undo", IDM_RUN_UNDO},
    Separator(1),
    MenuItemTemplate{1, "C&opy", IDM_COPY, IDM_COPY},
    MenuItemTemplate{1, "C&lear", IDM_RUN_CLEAR},
    MenuItemTemplate{1, "Cu&t", IDM_CUT, IDM_CUT},
    MenuItemTemplate{1, "&Paste", IDM_PASTE, IDM_PASTE},

    MenuItemTemplate{0, "&Design"},
    MenuItemTemplate{1, "&Header/Footer", IDM_RUN_HEADER_FOOTER},

    MenuItemTemplate{0, "&Rows"},
};
constexpr std::array kTextRowItems = {
    MenuItemTemplate{1, "I&nsert", IDM_ROW, IDM_ROW},
    MenuItemTemplate{1, "&Delete", IDM_DELETE, IDM_DELETE_ROW},
    MenuItemTemplate{1, "&Update", IDM_RUN_UPDATE},
    MenuItemTemplate{1, "D&escribed...", IDM_RUN_DESCRIBED},
};
constexpr std::array kTextEnd = {
    MenuItemTemplate{1, "&Import...", IDM_IMPORT},
    MenuItemTemplate{1, "&Retrieve", IDM_RETRIEVE, IDM_RETRIEVE},
    MenuItemTemplate{1, "&Filter...", IDM_RUN_FILTER},
    MenuItemTemplate{1, "&Sort...", IDM_RUN_SORT},
    Separator(1),
    MenuItemTemplate{1, "Firs&t Page", IDM_FIRST_PAGE, IDM_FIRST_PAGE},
    MenuItemTemplate{1, "&Prior Page", IDM_PRIOR_PAGE, IDM_PRIOR_PAGE},
    MenuItemTemplate{1, "Ne&xt Page", IDM_NEXT_PAGE, IDM_NEXT_PAGE},
    MenuItemTemplate{1, "&Last Page", IDM_LAST_PAGE, IDM_LAST_PAGE},
};
constexpr auto kTextMenu = Joined(kTextFilePart, kTextMiddle, kTextRowItems, kTextEnd);
constexpr auto kTextReportMenu = Joined(kTextReportFilePart, kTextMiddle, kTextEnd);

struct Menu {
    unsigned id;
    MenuTemplate menu;
};
constexpr Menu kMenus[] = {
    {menus::kRun, {kRunMenu}},
    {menus::kRunReport, {kReportMenu}},
    {menus::kViewer, {kViewerMenu}},
    {menus::kRunRichText, {kTextMenu}},
    {menus::kRunRichTextReport, {kTextReportMenu}},
};

constexpr AcceleratorEntry kRunKeys[] = {
    {.key = 'C', .control = true, .command = IDM_COPY},
    {.key = 'X', .control = true, .command = IDM_CUT},
    {.key = 'V', .control = true, .command = IDM_PASTE},
    {.key = 'P', .control = true, .command = IDM_RUN_PRINT},
    {.key = 'F', .control = true, .command = IDM_FIND},
    {.key = VK_F1 + 2, .command = IDM_FIND_NEXT},
    {.key = VK_F1 + 2, .shift = true, .command = IDM_FIND_PREVIOUS},
    {.key = 'R', .control = true, .command = IDM_RETRIEVE},
};

}  // namespace

const MenuTemplate* ResourceRunMenu(unsigned id) {
    static const std::map<unsigned, KeyedMenu> menus = [] {
        std::map<unsigned, KeyedMenu> made;
        for (const Menu& menu : kMenus) made[menu.id] = WithKeys(menu.menu.items, kRunKeys);
        return made;
    }();
    const auto found = menus.find(id);
    return found == menus.end() ? nullptr : &found->second.menu;
}

std::span<const AcceleratorEntry> ResourceRunKeys(unsigned id) {
    if (id != menus::kRun) return {};
    return kRunKeys;
}
