// For tests: where a property stands in the property view.
#pragma once

#include <string_view>

#include "win32/types.h"

// In the client area of the view's window; also names of groups. Empty when there is no such row.
RECT PropertyRowRect(HWND view, std::string_view name);
