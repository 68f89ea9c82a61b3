// The dialog that magnifies a layout, or rows.
#pragma once

#include <optional>

#include "win32/types.h"

// The numbers of its controls.
namespace zoom {
enum Id { kHelp = 110, k200, k100, k65, k30, kCustom, kPercent };
}  // namespace zoom

// Nothing when the person cancelled.
std::optional<int> pzvAskZoom(HWND owner, int shown, unsigned helpTopic);
// Starts from the percentage that the surface shows; answers the one that it shows then.
int pzvZoomDialog(HWND owner, HWND surface);
