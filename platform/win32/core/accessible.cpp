#include "win32/accessible.h"

#include <QWidget>

#include "win32/core/qt_values.h"
#include "win32/core/window_object.h"

void SetAccessibleText(HWND window, std::string_view name, std::string_view state) {
    QWidget* client = win32::ClientWidget(window);
    if (!client) return;
    client->setAccessibleName(win32::ToQString(name));
    client->setAccessibleDescription(win32::ToQString(state));
}
