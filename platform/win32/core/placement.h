// Where windows are, and telling them.
#pragma once

#include "win32/types.h"

namespace win32 {

// Lays the window out after its frame changed and sends WM_MOVE and WM_SIZE when there is news; a new window
// hears both in any case.
void TellPlacement(HWND window, bool isNew);

}  // namespace win32
