// A tab that can't be turned to for now.
#pragma once

#include "win32/types.h"

constexpr UINT TCM_ENABLETAB = 0x13F0;  // wParam: its place, lParam: whether it can be chosen
