// Which function a button of the toolbar puts below the selected columns.
#pragma once

#include <optional>
#include <string>

#include "win32/types.h"

// The numbers of its controls.
namespace tool_function {
enum Id { kFunctions = 110, kHelp };
}  // namespace tool_function

// For the host, which sends the name to the painter when the button is pressed. Nothing when cancelled.
std::optional<std::string> pzvToolFunctionDlg(HWND owner);
