// How windows, buttons, lists and tooltips look and behave everywhere: the user's colours and fonts, and what
// the widgets' style says of sizes and delays.
#pragma once

#include "win32/gdi.h"

class QApplication;

namespace win32 {

// How large the person wants to read texts, in pixels; set in the desktop's settings.
int DesktopTextSize();

LOGFONT StockDescription(StockFont font);

void ApplySystemLook(QApplication& application);

}  // namespace win32
