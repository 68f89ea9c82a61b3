// How many rows stand side by side in the detail band of an n-up object.
#pragma once

#include "win32/types.h"

// The numbers of its controls.
namespace rows_in_detail {
enum Id { kRows = 110, kHelp };
}  // namespace rows_in_detail

// 0 when the person cancelled.
int pzvRowsInDetailDialog(HWND owner, int rows);
