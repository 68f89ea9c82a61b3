// Qt's events of a window's widgets, turned into messages.
#pragma once

#include "win32/types.h"

class QEvent;
class QWidget;

namespace win32 {

class WindowObject;

// True when the widget itself must not get the event.
bool TranslateEvent(WindowObject& window, QWidget* watched, QEvent* event);
void ForgetInputOf(HWND window);
// The widget of a widget window does what the message's event would have it do.
LRESULT GiveToWidget(WindowObject& window, UINT message, WPARAM wParam, LPARAM lParam);
bool IsInputMessage(UINT message);

}  // namespace win32
