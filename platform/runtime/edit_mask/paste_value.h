// A value for a field with a mask that comes from the clipboard.
#pragma once

#include <string_view>

#include "win32/types.h"

// As kxvmEditMaskSetValue, but as a change by the person, who can take it back. False for a field that only
// shows.
bool kxvmEditMaskPasteValue(HWND field, std::string_view value);
