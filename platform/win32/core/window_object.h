// What stands behind an HWND. Only the files of platform/win32 include this.
//
// A plain window (RegisterClass) draws into a picture of its own. A widget window (RegisterWidgetClass) is a
// real Qt widget: its procedure translates messages into calls of the widget and hands the rest to
// DefWindowProc; what the widget reports goes to the parent by SendCommand or a WM_NOTIFY.
#pragma once

#include <QObject>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "win32/window.h"

class QScrollBar;
class QWidget;

namespace win32 {

class PlainSurface;

// The widget gets its place, enabled state and visibility from the layer; title and styles are in `create`.
using WidgetFactory = QWidget* (*)(const CREATESTRUCT& create, QWidget* parent);

struct WindowClass {
    WNDCLASS description;
    WidgetFactory makeWidget = nullptr;
};

// The class's procedure answers what the control understands. Mouse, key and focus events of the widget
// come to it as messages first; those that it hands to DefWindowProc go on to the widget, also when
// somebody sent them. So a subclassing procedure can swallow a key by not passing it on.
bool RegisterWidgetClass(const WNDCLASS& windowClass, WidgetFactory makeWidget);

// Dies with its widget, after the handlers that still run. Look the handle up again after every message that
// was sent: any handler may destroy any window.
class WindowObject final : public QObject {
  public:
    WindowObject(std::shared_ptr<const WindowClass> windowClass, const CREATESTRUCT& create);
    ~WindowObject() override;

    bool isPlain() const { return surface != nullptr; }
    bool isChild() const { return (style & WS_CHILD) != 0; }
    bool isDocument() const { return isChild() && (exStyle & WS_EX_MDICHILD); }
    // The person can close, maximize and move it, and its text is seen.
    bool hasCaption() const { return !isChild() || isDocument(); }

    HWND handle = nullptr;
    std::shared_ptr<const WindowClass> windowClass;
    WNDPROC procedure = nullptr;
    HINSTANCE module = nullptr;
    HWND parent = nullptr;
    HWND owner = nullptr;
    // Topmost first.
    std::vector<HWND> children;
    std::intptr_t id = 0;
    std::intptr_t userData = 0;
    DWORD style = 0;
    DWORD exStyle = 0;
    std::vector<std::intptr_t> words;
    std::map<std::string, void*, std::less<>> properties;
    // A plain window's text; a widget's lies in the widget.
    std::string text;
    HFONT font = nullptr;
    bool redraw = true;
    // What the decimal key of the keypad types; 0: what the keyboard says.
    char decimalKey = 0;
    // By SetWindowPos, which ends a dialog's own layout.
    bool placedByCaller = false;
    bool destroying = false;
    // As WM_MOVE and WM_SIZE told last.
    POINT toldPlace;
    SIZE toldSize;

    // The whole window with border and scroll bars, and the part inside, the parent of all child windows. One
    // and the same for a widget window.
    QWidget* frame = nullptr;
    QWidget* client = nullptr;
    // Plain windows only.
    std::unique_ptr<PlainSurface> surface;

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
};

// Null for a stale handle.
WindowObject* FindWindowObject(HWND window);
// Makes the handle stale at once; the object dies later.
void ForgetWindow(HWND window);
QWidget* ClientWidget(HWND window);
// The window that a widget is or lies in; null for none.
HWND WindowOfWidget(const QWidget* widget);
// The window itself or the one that all its parents lie in; null for a stale handle.
HWND TopLevelOf(HWND window);
// All windows that live now.
std::vector<HWND> AllWindows();

// Mouse and keys of a further part of a widget window (a view's viewport, a combo box's edit) become
// messages of the window.
void WatchPart(HWND window, QWidget* part);

// WM_COMMAND from a control to its parent.
LRESULT SendCommand(HWND control, unsigned notification);
// What the user does with a scroll bar, as WM_HSCROLL or WM_VSCROLL to `receiver`; the thumb itself moves
// only when the receiver sets its position. `control` is null for a window's own bars.
void ForwardScrollBar(QScrollBar* bar, HWND receiver, HWND control);

// Key messages on their way to the window with the focus: dialogs take their keys here, menus their
// shortcuts. The latest hook is asked first; true swallows the message.
struct KeyMessage {
    HWND window;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
};
using KeyHook = std::function<bool(const KeyMessage& message)>;
int AddKeyHook(KeyHook hook);
void RemoveKeyHook(int hook);

// A menu bar above the client area of a top-level plain window; the frame owns it. Null takes it away.
void SetTopBar(HWND window, QWidget* bar);

}  // namespace win32
