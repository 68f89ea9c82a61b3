// Tells how many rows a running object has, and how many of them were changed.
#pragma once

#include "win32/types.h"

void pzvtDescribeRowsDialog(HWND owner, HWND control);
