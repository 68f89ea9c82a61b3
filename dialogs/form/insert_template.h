#pragma once

#include <string_view>

#include "win32/win32.h"

// Puts a function or column into an expression's edit control and selects what is to be replaced in it.
void pzvInsertTemplateText(HWND dialog, int editId, std::string_view text);
