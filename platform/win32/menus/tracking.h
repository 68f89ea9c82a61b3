// What a menu's owner hears while the person goes through it.
#pragma once

#include "win32/types.h"

namespace win32 {

class MenuItem;
struct Menu;

void TrackPopup(const Menu& menu);
void TrackItem(MenuItem& item);
// The person turns to a menu: the owner hears WM_INITMENU, unless they are there already.
void EnterMenu(HWND owner, HMENU menu);
void LeaveMenu();
// Once no popup is open. From one popup of a bar to the next the person doesn't leave.
void LeaveMenuSoon();

}  // namespace win32
