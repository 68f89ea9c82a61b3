// When windows are painted: what is invalid waits for WM_PAINT until no message does, and before Qt shows it.
#pragma once

#include <QRegion>

#include "win32/types.h"

namespace win32 {

void AddInvalid(HWND window, const QRegion& region, bool erase);
// What was drawn on the window's picture comes to the screen with the next pass.
void ScheduleShow(HWND window);
// Sends WM_PAINT to all invalid windows and shows what was drawn.
void PaintPass();
// Whether drawing on the window shows at all now.
bool IsDrawable(HWND window);

}  // namespace win32
