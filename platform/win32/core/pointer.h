// Where the mouse is, and who has captured it.
#pragma once

#include <QPoint>

#include "win32/types.h"

namespace win32 {

void NotePointer(QPoint screen);
// The window whose cursor shape SetCursor changes.
void NotePointedWindow(HWND window);

}  // namespace win32
