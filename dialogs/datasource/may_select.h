// Whether a person may send a SELECT to the database: dialogs ask before they do. Who opens the dialog
// decides, mostly by the query governor (dialogs/rows/governor_refusals.h).
#pragma once

#include <functional>
#include <string>

#include "win32/types.h"

// False after the person was told over the dialog why not.
using PZV_MAYSELECT = std::function<bool(HWND dialog, const std::string& sql)>;
