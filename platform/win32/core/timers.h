// Timers of windows, which end with them.
#pragma once

#include "win32/types.h"

namespace win32 {

void KillTimersOf(HWND window);

}  // namespace win32
