// Changes of an object by texts such as "name.x='10'", for callers that want the person to see what was
// wrong with one.
#pragma once

#include <string>

#include "win32/win32.h"

struct ZVE_OBJECT;

// False after the person was told.
bool pzvModify(ZVE_OBJECT* object, const std::string& assignments);
bool pzvModify(HWND control, const std::string& assignments);
