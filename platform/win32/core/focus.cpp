#include "win32/core/focus.h"

#include <QApplication>
#include <QWidget>

#include "win32/core/window_object.h"

namespace win32 {
namespace {

HWND& Focused() {
    static HWND focused = nullptr;
    return focused;
}

}  // namespace

void NoteFocus(HWND window) {
    const HWND previous = std::exchange(Focused(), window);
    if (previous == window) return;
    SendMessage(previous, WM_KILLFOCUS, reinterpret_cast<WPARAM>(window), 0);
    if (Focused() == window) SendMessage(window, WM_SETFOCUS, reinterpret_cast<WPARAM>(previous), 0);
}

void ForgetFocusOf(HWND window) {
    if (Focused() == window) Focused() = nullptr;
}

}  // namespace win32

using namespace win32;

HWND SetFocus(HWND window) {
    const HWND previous = GetFocus();
    if (window && (!IsWindow(window) || !IsWindowEnabled(window))) return nullptr;
    NoteFocus(window);
    if (GetFocus() != window) return previous;
    if (QWidget* client = ClientWidget(window)) {
        // Lists that take the key themselves pass it on here, and buttons show the focus only to who uses
        // keys.
        if (GetKeyState(VK_TAB) < 0) client->window()->setAttribute(Qt::WA_KeyboardFocusChange);
        client->setFocus();
        if (!client->isActiveWindow() && client->isVisible()) client->activateWindow();
    } else if (QWidget* focused = QApplication::focusWidget()) {
        focused->clearFocus();
    }
    return previous;
}

HWND GetFocus() {
    return Focused();
}

HWND GetActiveWindow() {
    return WindowOfWidget(QApplication::activeWindow());
}

bool SetForegroundWindow(HWND window) {
    const QWidget* client = ClientWidget(window);
    if (!client) return false;
    client->window()->raise();
    client->window()->activateWindow();
    return true;
}
