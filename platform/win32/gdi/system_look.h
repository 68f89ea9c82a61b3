// The user's colours for windows and widgets alike.
#pragma once

class QApplication;

namespace win32 {

// How large the person wants to read texts, in pixels; set in the desktop's settings.
int DesktopTextSize();

void ApplySystemLook(QApplication& application);

}  // namespace win32
