// Enter, Escape and Tab in dialogs, and the button that Enter presses.
#pragma once

#include "win32/core/window_object.h"

namespace win32 {

bool HandleDialogKey(const KeyMessage& message);
// Null for none.
HWND DefaultButton(HWND dialog);
void SetDefaultButton(HWND dialog, HWND button);

}  // namespace win32
