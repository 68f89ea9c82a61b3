#include "host/commands.h"
#include "painter/toolbars/toolbars.h"

namespace {

// The menus hold the first group's items from the start; each further group's commands are two higher.

// The popup in which the command stands, whatever the host has put around it.
HMENU PopupWith(HMENU menu, unsigned command) {
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        if (GetMenuItemID(menu, i) == static_cast<int>(command)) return menu;
        if (const HMENU popup = GetSubMenu(menu, i))
            if (const HMENU found = PopupWith(popup, command)) return found;
    }
    return nullptr;
}

void ListGroups(HMENU menu, unsigned firstCommand, std::size_t groups, const char* ending) {
    const HMENU popup = PopupWith(menu, firstCommand);
    if (!popup) return;
    while (GetMenuItemCount(popup) > 1) DeleteMenu(popup, 1, MF_BYPOSITION);
    for (std::size_t group = 1; group < groups; ++group)
        AppendMenu(popup, MF_STRING, firstCommand + 2 * group, std::to_string(group + 1) + ending);
}

}  // namespace

void pzvListGroupsInMenus(const PZV_PAINTER& painter) {
    const HMENU menu = kxsysGetFrameMenu(painter.app, painter.documentWindow);
    if (!menu || !painter.object) return;
    ListGroups(menu, IDM_DELETE_GROUP, painter.object->groups.size(), "");
    ListGroups(menu, IDM_EDIT_GROUP, painter.object->groups.size(), "...");
}
