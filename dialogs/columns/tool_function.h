// Which function a button of the toolbar puts below the selected columns.
#pragma once

#include <optional>
#include <string>

#include "win32/types.h"

// For the host, which sends the name to the painter when the button is pressed. Nothing when cancelled.
std::optional<std::string> pzvToolFunctionDlg(HWND owner);
