// Fields for values that aren't texts.
#pragma once

#include "win32/types.h"

// A style of "EDIT": several lines or cells that are pasted stay apart, and so are no value. Others make one
// line of them.
constexpr DWORD ES_ONEVALUE = 0x4000;

// Several rows of cells are put into a field of one line. An owner that answers with other than 0 wants none
// of them; for others they become one line, too.
constexpr unsigned EN_ROWS = 0x0510;
