#include "win32/input_method.h"

#include <QWidget>

#include "win32/core/window_object.h"

void UseInputMethod(HWND field, bool use) {
    if (QWidget* client = win32::ClientWidget(field)) client->setAttribute(Qt::WA_InputMethodEnabled, use);
}
