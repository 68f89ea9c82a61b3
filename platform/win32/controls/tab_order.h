// The order in which Tab leads through a window.
#pragma once

class QWidget;

namespace win32 {

// Null when no other widget of the window takes the focus.
QWidget* NextInTabOrder(const QWidget* from, bool forward);

}  // namespace win32
