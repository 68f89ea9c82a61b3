// Menus behind their handles. A menu's items are actions of a popup widget, and of the bar that shows it.
#pragma once

#include <QAction>
#include <QMenu>
#include <memory>
#include <vector>

#include "win32/menus.h"

class QMenuBar;

namespace win32 {

class MenuItem final : public QAction {
  public:
    explicit MenuItem(HMENU itsMenu) : menu(itsMenu) {}

    bool isPopup() const { return popup != nullptr; }
    UINT state() const;
    void check(bool checked);

    HMENU menu;
    unsigned id = 0;
    HMENU popup = nullptr;
};

struct Menu {
    std::vector<MenuItem*> items() const;

    HMENU handle = nullptr;
    // The menu that this one is a popup of.
    HMENU parent = nullptr;
    std::unique_ptr<QMenu> popup;
    // The window whose bar shows it.
    HWND window = nullptr;
};

Menu* FindMenu(HMENU menu);
// An item by its place, or by its command, for which the popups are searched, too.
MenuItem* FindItem(HMENU menu, unsigned item, UINT flags);
HMENU RootOf(HMENU menu);
// Whether a person can get at the item: neither it nor a popup on the way to it is greyed.
bool IsUsable(const MenuItem& item);
// Null for a window without a bar.
QMenuBar* BarOf(HWND window);
// Ends all menus with the session.
void DestroyAllMenus();

}  // namespace win32
