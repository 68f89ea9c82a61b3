// How many rows stand side by side in the detail band of an n-up object.
#pragma once

#include "win32/types.h"

// 0 when the person cancelled.
int pzvRowsInDetailDialog(HWND owner, int rows);
