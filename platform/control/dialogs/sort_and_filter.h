// Asks the person for the order of the rows, and for the condition on which they show.
#pragma once

#include <optional>

#include "control/report.h"

namespace control {

// What the person entered; nothing: it was cancelled.
std::optional<std::string> AskSort(HWND owner, const Report& report);
std::optional<std::string> AskFilter(HWND owner, const Report& report);

}  // namespace control
