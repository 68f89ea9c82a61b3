// What the mouse's wheel scrolls, and how far; and what scroll bars tell their windows.
#pragma once

#include "win32/types.h"

namespace win32 {

class WindowObject;

// WM_MOUSEWHEEL: scrolls the window, or the one around it that can be scrolled.
LRESULT TurnWheel(const WindowObject& window, WPARAM wParam, LPARAM lParam);

}  // namespace win32
