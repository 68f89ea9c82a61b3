// The columns of an object whose rows no database brings, described by hand.
#pragma once

#include <vector>

#include "newobject/newobject.h"
#include "win32/types.h"

// False when the person cancelled; the columns are then as they were.
bool pzvDescribeColumnsDialog(HWND owner, std::vector<ZVE_NEWCOLUMN>& columns);
