// The dialog that edits an expression.
#pragma once

#include <optional>
#include <string>

#include "painter/object/painter.h"

// Answers the expression as the person left it, empty to have none; nothing when it was cancelled.
using PZV_EXPRESSIONDIALOG = std::optional<std::string> (*)(PZV_PAINTER& painter, HWND owner,
                                                            const std::string& title,
                                                            const std::string& expression);
// Null while it isn't built: what would open it is greyed.
inline constexpr PZV_EXPRESSIONDIALOG pzvExpressionDialog = nullptr;
