// Where the program's window stands on the screen, and how large it is.
#pragma once

#include <QSize>

#include "win32/win32.h"

namespace host {

QSize FrameSize();  // before anybody has changed it
void KeepFramePlace(HWND frame);
void RestoreFramePlace(HWND frame);

}  // namespace host
