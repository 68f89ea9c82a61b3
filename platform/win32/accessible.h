// What a screen reader says of a window that draws its contents by itself.
#pragma once

#include <string_view>

#include "win32/types.h"

void SetAccessibleText(HWND window, std::string_view name, std::string_view state);
