#include "win32/menus/menu.h"

#include <QMenuBar>
#include <algorithm>

#include "win32/core/application.h"
#include "win32/core/handle_table.h"
#include "win32/core/qt_values.h"
#include "win32/gdi.h"
#include "win32/gdi/qt_bridge.h"
#include "win32/menus/popup_menu.h"
#include "win32/menus/tracking.h"

namespace win32 {
namespace {

HandleTable<HMENU, Menu>& Menus() {
    static HandleTable<HMENU, Menu> menus;
    return menus;
}

MenuItem* ItemAt(const Menu& menu, unsigned position) {
    const std::vector<MenuItem*> items = menu.items();
    return position < items.size() ? items[position] : nullptr;
}

void SetContent(MenuItem& item, UINT flags, std::uintptr_t idOrPopup, std::string_view text) {
    const HMENU popup = (flags & MF_POPUP) ? reinterpret_cast<HMENU>(idOrPopup) : nullptr;
    if (item.popup != popup) {
        DestroyMenu(item.popup);
        item.popup = popup;
        Menu* below = FindMenu(popup);
        if (below) below->parent = item.menu;
        item.setMenu(below ? below->popup.get() : nullptr);
    }
    item.id = popup ? 0 : static_cast<unsigned>(idOrPopup);
    item.setIcon({});
    item.setSeparator((flags & MF_SEPARATOR) != 0);
    item.setText(ToQString(text));
    item.setEnabled(!(flags & (MF_GRAYED | MF_DISABLED)));
    item.check((flags & MF_CHECKED) != 0);
}

void FillMenu(HMENU menu, std::span<const MenuItemTemplate> items, HINSTANCE module) {
    for (std::size_t i = 0; i < items.size();) {
        const MenuItemTemplate& item = items[i];
        std::size_t next = i + 1;
        while (next < items.size() && items[next].depth > item.depth) ++next;
        if (next > i + 1) {
            const HMENU popup = CreatePopupMenu();
            FillMenu(popup, items.subspan(i + 1, next - i - 1), module);
            AppendMenu(menu, MF_POPUP, reinterpret_cast<std::uintptr_t>(popup), item.text);
        } else {
            AppendMenu(menu, item.text.empty() ? MF_SEPARATOR : MF_STRING, item.id, item.text);
        }
        if (item.bitmap) {
            const HBITMAP bitmap = LoadBitmap(module, item.bitmap);
            FindMenu(menu)->items().back()->setIcon(QPixmap::fromImage(ToQImage(bitmap)));
            DeleteObject(bitmap);
        }
        i = next;
    }
}

}  // namespace

UINT MenuItem::state() const {
    return (isEnabled() ? MF_ENABLED : MF_GRAYED) | (isChecked() ? MF_CHECKED : MF_UNCHECKED) |
           (isSeparator() ? MF_SEPARATOR : MF_STRING) | (isPopup() ? MF_POPUP : 0);
}

void MenuItem::check(bool checked) {
    // A box without a mark would promise that a click puts one there.
    setCheckable(checked);
    setChecked(checked);
}

std::vector<MenuItem*> Menu::items() const {
    std::vector<MenuItem*> items;
    for (QAction* action : popup->actions()) items.push_back(static_cast<MenuItem*>(action));
    return items;
}

Menu* FindMenu(HMENU menu) {
    return Menus().find(menu);
}

MenuItem* FindItem(HMENU handle, unsigned item, UINT flags) {
    const Menu* menu = FindMenu(handle);
    if (!menu) return nullptr;
    if (flags & MF_BYPOSITION) return ItemAt(*menu, item);
    for (MenuItem* candidate : menu->items()) {
        if (!candidate->isPopup() && !candidate->isSeparator() && candidate->id == item) return candidate;
        if (MenuItem* below = FindItem(candidate->popup, item, flags)) return below;
    }
    return nullptr;
}

HMENU RootOf(HMENU menu) {
    const Menu* found = FindMenu(menu);
    while (found && FindMenu(found->parent)) found = FindMenu(found->parent);
    return found ? found->handle : nullptr;
}

bool IsUsable(const MenuItem& item) {
    const Menu* around = FindMenu(item.menu);
    const Menu* above = around ? FindMenu(around->parent) : nullptr;
    if (!item.isEnabled() || !above) return item.isEnabled();
    const std::vector<MenuItem*> items = above->items();
    const auto opener = std::ranges::find(items, item.menu, &MenuItem::popup);
    return opener == items.end() || IsUsable(**opener);
}

void DestroyAllMenus() {
    for (const HMENU menu : Menus().all()) DestroyMenu(menu);
}

}  // namespace win32

using namespace win32;

HMENU CreatePopupMenu() {
    auto created = std::make_unique<Menu>();
    Menu* menu = created.get();
    menu->popup = MakePopup();
    menu->handle = Menus().add(std::move(created));
    TrackPopup(*menu);
    return menu->handle;
}

HMENU CreateMenu() {
    return CreatePopupMenu();
}

HMENU LoadMenu(HINSTANCE module, unsigned id) {
    const MenuTemplate* menuTemplate = module ? module->menu(id) : nullptr;
    if (!menuTemplate) return nullptr;
    const HMENU menu = CreateMenu();
    FillMenu(menu, menuTemplate->items, module);
    return menu;
}

bool DestroyMenu(HMENU handle) {
    const Menu* menu = FindMenu(handle);
    if (!menu) return false;
    if (menu->window) SetMenu(menu->window, nullptr);
    for (const MenuItem* item : menu->items()) DestroyMenu(item->popup);
    // One of its items may be what runs now.
    DeleteAfterEvents(Menus().take(handle)->popup.release());
    return true;
}

int GetMenuItemCount(HMENU menu) {
    const Menu* found = FindMenu(menu);
    return found ? static_cast<int>(found->popup->actions().size()) : -1;
}

HMENU GetSubMenu(HMENU menu, int position) {
    const MenuItem* item = FindItem(menu, static_cast<unsigned>(position), MF_BYPOSITION);
    return item ? item->popup : nullptr;
}

int GetMenuItemID(HMENU menu, int position) {
    const MenuItem* item = FindItem(menu, static_cast<unsigned>(position), MF_BYPOSITION);
    return !item || item->isPopup() ? -1 : static_cast<int>(item->id);
}

std::string GetMenuString(HMENU menu, unsigned item, UINT flags) {
    const MenuItem* found = FindItem(menu, item, flags);
    return found ? found->text().toStdString() : std::string();
}

int GetMenuState(HMENU menu, unsigned item, UINT flags) {
    const MenuItem* found = FindItem(menu, item, flags);
    return found ? static_cast<int>(found->state()) : -1;
}

bool AppendMenu(HMENU menu, UINT flags, std::uintptr_t idOrPopup, std::string_view text) {
    return InsertMenu(menu, ~0U, flags | MF_BYPOSITION, idOrPopup, text);
}

bool InsertMenu(HMENU handle, unsigned item, UINT flags, std::uintptr_t idOrPopup, std::string_view text) {
    MenuItem* before = FindItem(handle, item, flags);
    if (!before && !(flags & MF_BYPOSITION)) return false;
    const HMENU target = before ? before->menu : handle;
    const Menu* menu = FindMenu(target);
    if (!menu || ((flags & MF_POPUP) && !FindMenu(reinterpret_cast<HMENU>(idOrPopup)))) return false;
    auto* added = new MenuItem(target);
    added->setParent(menu->popup.get());
    SetContent(*added, flags, idOrPopup, text);
    TrackItem(*added);
    menu->popup->insertAction(before, added);
    if (QMenuBar* bar = BarOf(menu->window)) bar->insertAction(before, added);
    return true;
}

bool ModifyMenu(HMENU menu, unsigned item, UINT flags, std::uintptr_t idOrPopup, std::string_view text) {
    MenuItem* found = FindItem(menu, item, flags);
    if (!found || ((flags & MF_POPUP) && !FindMenu(reinterpret_cast<HMENU>(idOrPopup)))) return false;
    SetContent(*found, flags, idOrPopup, text);
    return true;
}

bool SetMenuItemText(HMENU menu, unsigned item, UINT flags, std::string_view text) {
    MenuItem* found = FindItem(menu, item, flags);
    if (found) found->setText(ToQString(text));
    return found != nullptr;
}

bool DeleteMenu(HMENU menu, unsigned item, UINT flags) {
    MenuItem* found = FindItem(menu, item, flags);
    if (!found) return false;
    DestroyMenu(found->popup);
    const Menu* around = FindMenu(found->menu);
    around->popup->removeAction(found);
    if (QMenuBar* bar = BarOf(around->window)) bar->removeAction(found);
    found->deleteLater();
    return true;
}

int EnableMenuItem(HMENU menu, unsigned item, UINT flags) {
    MenuItem* found = FindItem(menu, item, flags);
    if (!found) return -1;
    const UINT before = found->state() & MF_GRAYED;
    found->setEnabled(!(flags & (MF_GRAYED | MF_DISABLED)));
    return static_cast<int>(before);
}

int CheckMenuItem(HMENU menu, unsigned item, UINT flags) {
    MenuItem* found = FindItem(menu, item, flags);
    if (!found) return -1;
    const UINT before = found->state() & MF_CHECKED;
    found->check((flags & MF_CHECKED) != 0);
    return static_cast<int>(before);
}
