// What picking a function, a column or a mask from a list does to the text that is being written: it goes in
// at the caret, and what the person has to replace in it is selected.
#pragma once

#include <string_view>

#include "win32/win32.h"

void pzvInsertTemplateText(HWND dialog, int editId, std::string_view text);
