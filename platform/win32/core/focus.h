// Which window has the keys.
#pragma once

#include "win32/types.h"

namespace win32 {

// Qt moved the focus; the windows hear of it once.
void NoteFocus(HWND window);
// The window goes.
void ForgetFocusOf(HWND window);

}  // namespace win32
