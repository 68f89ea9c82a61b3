#pragma once

#include <string>

#include "win32/win32.h"

struct ZVE_OBJECT;

// Changes what the assignments name. Tells the person what was wrong when the engine refuses.
bool pzvModify(ZVE_OBJECT* object, const std::string& assignments);
bool pzvModify(HWND control, const std::string& assignments);
