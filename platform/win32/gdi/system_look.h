// The user's colours for windows and widgets alike.
#pragma once

class QApplication;

namespace win32 {

void ApplySystemLook(QApplication& application);

}  // namespace win32
