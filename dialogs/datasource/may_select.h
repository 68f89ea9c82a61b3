#pragma once

#include <functional>
#include <string>

#include "win32/types.h"

// Whether the person may ask this of the database; tells him over the dialog why not.
using PZV_MAYSELECT = std::function<bool(HWND dialog, const std::string& sql)>;
