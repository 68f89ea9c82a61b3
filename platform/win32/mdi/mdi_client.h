// Document windows: "MDICLIENT" and the frames of the windows in it.
#pragma once

#include <QRect>

#include "win32/types.h"

class QWidget;

namespace win32 {

void RegisterMdiClient();

// Puts a window's widget into a frame with caption and close box inside the client, its parent. Answers the
// frame, which is the window's outer widget from then on.
QWidget* FrameDocument(HWND window, HWND client, QWidget* content);
// Where the next document window goes unless its maker says.
QRect NextDocumentPlace(HWND client);

// The document that the window is or lies in comes to the front of the others. Answers the one that was
// there, null when nothing changed.
HWND BringDocumentForward(HWND window);

}  // namespace win32
