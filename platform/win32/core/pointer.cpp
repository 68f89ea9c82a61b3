#include "win32/core/pointer.h"

#include <QCursor>
#include <QWidget>

#include "win32/core/focus.h"
#include "win32/core/input.h"
#include "win32/core/window_object.h"
#include "win32/gdi/qt_bridge.h"

namespace win32 {
namespace {

struct Pointer {
    QPoint position;
    // Qt's own position when ours was noted: where it moved since, it is the newer one.
    QPoint qtPosition;
    HWND pointed = nullptr;
    HWND capture = nullptr;
    HCURSOR cursor = nullptr;
};

Pointer& ThePointer() {
    static Pointer pointer;
    return pointer;
}

void ApplyCursor() {
    const Pointer& pointer = ThePointer();
    QWidget* client = ClientWidget(pointer.capture ? pointer.capture : pointer.pointed);
    if (client) client->setCursor(ToQCursor(pointer.cursor));
}

}  // namespace

void NotePointer(QPoint screen) {
    ThePointer().position = screen;
    ThePointer().qtPosition = QCursor::pos();
}

void NotePointedWindow(HWND window) {
    ThePointer().pointed = window;
}

void ForgetInputOf(HWND window) {
    Pointer& pointer = ThePointer();
    if (pointer.capture == window) ReleaseCapture();
    ForgetFocusOf(window);
    if (pointer.pointed == window) pointer.pointed = nullptr;
}

}  // namespace win32

using namespace win32;

HWND SetCapture(HWND window) {
    if (window && !IsWindow(window)) return nullptr;
    const HWND previous = std::exchange(ThePointer().capture, window);
    if (previous == window) return previous;
    if (QWidget* grabber = QWidget::mouseGrabber()) grabber->releaseMouse();
    // Also for what happens outside of all our windows.
    QWidget* client = ClientWidget(window);
    if (client && client->isVisible()) client->grabMouse();
    if (previous) SendMessage(previous, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(window));
    return previous;
}

bool ReleaseCapture() {
    SetCapture(nullptr);
    return true;
}

HWND GetCapture() {
    return ThePointer().capture;
}

bool GetCursorPos(POINT* screenPoint) {
    const Pointer& pointer = ThePointer();
    const QPoint now = QCursor::pos();
    const QPoint position = now == pointer.qtPosition ? pointer.position : now;
    *screenPoint = {position.x(), position.y()};
    return true;
}

bool SetCursorPos(int x, int y) {
    QCursor::setPos(x, y);
    NotePointer(QPoint(x, y));
    return true;
}

HCURSOR SetCursor(HCURSOR cursor) {
    const HCURSOR previous = std::exchange(ThePointer().cursor, cursor);
    ApplyCursor();
    return previous;
}
