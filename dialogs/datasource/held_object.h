// What an OLE control is to hold.
#pragma once

#include <optional>

#include "win32/types.h"

enum class PZV_HELDSOURCE { CREATED, STORED };
// Asks for a new object or a stored one. Nothing when the person cancelled.
std::optional<PZV_HELDSOURCE> pzvHeldObjectDialog(HWND owner);
