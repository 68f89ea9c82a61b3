// Menus and accelerators. Items are found by command id or by position, and can change while shown.
#pragma once

#include <span>
#include <vector>

#include "win32/resources.h"
#include "win32/types.h"

// ---- Templates ----
// A menu as a flat table: an item's depth tells which popup it belongs to. An item whose successor lies
// deeper is a popup. Texts carry "&" marks and, after a tab, the shortcut's name.
struct MenuItemTemplate {
    int depth = 0;
    std::string_view text;  // empty: a separator
    unsigned id = 0;
    unsigned bitmap = 0;  // a picture of the same module, shown beside the text; 0 for none
};
struct MenuTemplate {
    std::span<const MenuItemTemplate> items;
};

struct AcceleratorEntry {
    int key = 0;  // VK_…
    bool control = false;
    bool shift = false;
    bool alt = false;
    unsigned command = 0;
};

// ---- Menus ----
constexpr UINT MF_ENABLED = 0x0000;
constexpr UINT MF_GRAYED = 0x0001;
constexpr UINT MF_DISABLED = 0x0002;
constexpr UINT MF_CHECKED = 0x0008;
constexpr UINT MF_UNCHECKED = 0x0000;
constexpr UINT MF_POPUP = 0x0010;
constexpr UINT MF_BYCOMMAND = 0x0000;
constexpr UINT MF_BYPOSITION = 0x0400;
constexpr UINT MF_SEPARATOR = 0x0800;
constexpr UINT MF_STRING = 0x0000;

HMENU LoadMenu(HINSTANCE module, unsigned id);
HMENU CreateMenu();
HMENU CreatePopupMenu();
// Its popups go with it, as a window's menu goes with the window.
bool DestroyMenu(HMENU menu);

int GetMenuItemCount(HMENU menu);
HMENU GetSubMenu(HMENU menu, int position);
// 0 for a separator, -1 for a popup or a position that doesn't exist.
int GetMenuItemID(HMENU menu, int position);
std::string GetMenuString(HMENU menu, unsigned item, UINT flags);
// MF_… bits; -1 when there is no such item.
int GetMenuState(HMENU menu, unsigned item, UINT flags);

// `idOrPopup` is a command id, or a menu handle with MF_POPUP.
bool AppendMenu(HMENU menu, UINT flags, std::uintptr_t idOrPopup, std::string_view text);
bool InsertMenu(HMENU menu, unsigned item, UINT flags, std::uintptr_t idOrPopup, std::string_view text);
bool ModifyMenu(HMENU menu, unsigned item, UINT flags, std::uintptr_t idOrPopup, std::string_view text);
// Changes the text alone; the state stays.
bool SetMenuItemText(HMENU menu, unsigned item, UINT flags, std::string_view text);
bool DeleteMenu(HMENU menu, unsigned item, UINT flags);
// Both answer the state before; -1 when there is no such item.
int EnableMenuItem(HMENU menu, unsigned item, UINT flags);
int CheckMenuItem(HMENU menu, unsigned item, UINT flags);

// A bar's window hears WM_INITMENU (wParam: the menu) when the person turns to the bar, WM_INITMENUPOPUP
// (wParam: the popup) before each popup opens, WM_MENUSELECT as items light up, and gets the command by post.
HMENU GetMenu(HWND window);
// Shows another menu in the same bar, or none; the one that was there lives on. Documents swap theirs so.
bool SetMenu(HWND window, HMENU menu);

constexpr UINT TPM_RIGHTBUTTON = 0x0002;
constexpr UINT TPM_RETURNCMD = 0x0100;
// Runs the popup at a point of the screen. The owner gets WM_INITMENUPOPUP and then WM_COMMAND by post;
// with TPM_RETURNCMD the command is the answer instead.
int TrackPopupMenu(HMENU menu, UINT flags, int x, int y, HWND owner);

// ---- Accelerators ----
HACCEL LoadAccelerators(HINSTANCE module, unsigned id);
bool DestroyAcceleratorTable(HACCEL accelerators);
// While set, a key of the table pressed anywhere in `window` becomes a posted WM_COMMAND for it (high word
// 1), unless the menu above greys the command. Keys that a focused edit control needs stay its own.
void SetAccelerators(HWND window, HACCEL accelerators);

// ---- Document windows (MDI) ----
// Class "MDICLIENT" holds them. A child window made in it with WS_EX_MDICHILD has a caption and can be
// maximized; its close box sends WM_CLOSE, which its procedure may refuse by keeping it from DefWindowProc.
// WM_MDIACTIVATE(child) sent to the client brings one forward, and the children get it with the window that
// loses the place in wParam and the one that gains it in lParam.
constexpr UINT WM_MDIGETACTIVE = 0x0229;
constexpr UINT WM_MDITILE = 0x0226;
constexpr UINT WM_MDICASCADE = 0x0227;
