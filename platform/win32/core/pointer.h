// Where the mouse is, who has captured it, who has the focus.
#pragma once

#include <QPoint>

#include "win32/types.h"

namespace win32 {

void NotePointer(QPoint screen);
// Qt moved the focus; the windows hear of it once.
void NoteFocus(HWND window);
// The window whose cursor shape SetCursor changes.
void NotePointedWindow(HWND window);

}  // namespace win32
