// The queue behind PostMessage and how a message that Qt's event became reaches the widget after all.
#pragma once

#include "win32/window.h"

namespace win32 {

// One paint pass after all posted messages, before Qt paints.
void SchedulePaintPass();

// Sends the message of a Qt event that waits in the filter. True when DefWindowProc got it for the window, so
// that a widget window's widget may have the event.
struct Delivery {
    LRESULT answer = 0;
    bool reachedDefault = false;
};
Delivery DeliverInput(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
// DefWindowProc's side: false when no event waits for this message.
bool ClaimDelivery(HWND window, UINT message, LPARAM lParam);

}  // namespace win32
