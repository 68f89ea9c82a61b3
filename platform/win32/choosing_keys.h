// Lists in which each chosen row does something at once, such as inserting its text.
#pragma once

#include "win32/types.h"

// Arrows and letters only lead to a row there; Enter and Space choose it.
void ChooseByEnter(HWND list);
