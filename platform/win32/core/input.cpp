#include "win32/core/input.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QKeyEvent>
#include <QMenuBar>
#include <QMouseEvent>
#include <QStyleHints>
#include <QWidget>
#include <algorithm>
#include <vector>

#include "scope/raised.h"
#include "win32/core/focus.h"
#include "win32/core/keys.h"
#include "win32/core/messages.h"
#include "win32/core/placement.h"
#include "win32/core/pointer.h"
#include "win32/core/window_object.h"

namespace win32 {
namespace {

struct Hook {
    int id;
    KeyHook ask;
};
std::vector<Hook>& KeyHooks() {
    static std::vector<Hook> hooks;
    return hooks;
}

// Set while an event goes to a widget that no filter may turn into a message again.
bool givingToWidget = false;

bool IsBlocked(HWND window) {
    while (const WindowObject* object = FindWindowObject(window)) {
        if (object->style & WS_DISABLED) return true;
        window = object->parent;
    }
    return false;
}

LPARAM PointParameter(QPoint point) {
    return MAKELPARAM(static_cast<unsigned>(point.x()), static_cast<unsigned>(point.y()));
}

WPARAM MouseKeys(const QMouseEvent& event) {
    WPARAM keys = 0;
    if (event.buttons() & Qt::LeftButton) keys |= MK_LBUTTON;
    if (event.buttons() & Qt::RightButton) keys |= MK_RBUTTON;
    if (event.modifiers() & Qt::ShiftModifier) keys |= MK_SHIFT;
    if (event.modifiers() & Qt::ControlModifier) keys |= MK_CONTROL;
    return keys;
}

struct ButtonMessages {
    Qt::MouseButton button;
    UINT down;
    UINT up;
    UINT doubleClick;
};
constexpr ButtonMessages kButtons[] = {
    {Qt::LeftButton, WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK},
    {Qt::RightButton, WM_RBUTTONDOWN, WM_RBUTTONUP, WM_RBUTTONDBLCLK},
    {Qt::MiddleButton, WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MBUTTONDOWN},
};

// Qt forgets the first press of a double click where that has put something else under the pointer.
bool IsSecondPress(const WindowObject& window, const QMouseEvent& event) {
    struct Press {
        HWND window = nullptr;
        Qt::MouseButton button = Qt::NoButton;
        QPoint place;
        quint64 time = 0;
    };
    static Press last;
    if (event.type() == QEvent::MouseButtonDblClick) {
        last = {};
        return true;
    }
    const Press press{window.handle, event.button(), event.globalPosition().toPoint(), event.timestamp()};
    const Press former = std::exchange(last, press);
    const QStyleHints& hints = *QGuiApplication::styleHints();
    const bool isSecond = window.isPlain() && former.time && former.window == press.window &&
                          former.button == press.button &&
                          press.time - former.time < quint64(hints.mouseDoubleClickInterval()) &&
                          (press.place - former.place).manhattanLength() < hints.mouseDoubleClickDistance();
    if (isSecond) last = {};
    return isSecond;
}

UINT MouseMessage(const WindowObject& window, const QMouseEvent& event) {
    if (event.type() == QEvent::MouseMove) return WM_MOUSEMOVE;
    for (const ButtonMessages& row : kButtons) {
        if (row.button != event.button()) continue;
        if (event.type() == QEvent::MouseButtonRelease) return row.up;
        const bool counts = !window.isPlain() || (window.windowClass->description.style & CS_DBLCLKS);
        return IsSecondPress(window, event) && counts ? row.doubleClick : row.down;
    }
    return WM_NULL;
}

// A widget that leaves the event to its parent must still be able to: the answer is whether Qt is done.
bool TranslateMouse(WindowObject& window, const QMouseEvent& event) {
    const QPoint screen = event.globalPosition().toPoint();
    NotePointer(screen);
    NoteModifiers(event.modifiers());
    NoteButtons(event.buttons());
    const HWND captured = GetCapture();
    const HWND target = captured ? captured : window.handle;
    const WindowObject* receiver = FindWindowObject(target);
    if (!receiver || IsBlocked(target)) return true;
    const UINT message = MouseMessage(*receiver, event);
    if (message == WM_NULL) return receiver->isPlain();
    const WPARAM keys = MouseKeys(event);
    if (!captured) NotePointedWindow(target);

    const LPARAM hit = MAKELPARAM(HTCLIENT, message);
    if (event.type() == QEvent::MouseButtonPress || event.type() == QEvent::MouseButtonDblClick)
        SendMessage(target, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(TopLevelOf(target)), hit);
    if (!captured) SendMessage(target, WM_SETCURSOR, reinterpret_cast<WPARAM>(target), hit);

    receiver = FindWindowObject(target);
    if (!receiver) return true;
    const bool plain = receiver->isPlain();
    const bool redirected = target != window.handle;
    const QPoint place = receiver->client->mapFromGlobal(screen);
    const Delivery delivery = DeliverInput(target, message, keys, PointParameter(place));
    return plain || redirected || !delivery.reachedDefault || !IsWindow(target);
}

bool TranslateWheel(WindowObject& window, const QWheelEvent& event) {
    if (IsBlocked(window.handle)) return true;
    // A wheel that is tilted asks for the same as one that is turned with Shift.
    const QPoint angle = event.angleDelta();
    const bool tilted = angle.y() == 0;
    const int turn = tilted ? angle.x() : angle.y();
    if (turn == 0) return window.isPlain();
    const WPARAM keys = (event.modifiers() & Qt::ControlModifier ? MK_CONTROL : 0) |
                        (tilted || event.modifiers() & Qt::ShiftModifier ? MK_SHIFT : 0);
    const bool plain = window.isPlain();
    const Delivery delivery = DeliverInput(
        window.handle, WM_MOUSEWHEEL, MAKEWPARAM(static_cast<unsigned>(keys), static_cast<unsigned>(turn)),
        PointParameter(event.globalPosition().toPoint()));
    return plain || !delivery.reachedDefault;
}

bool IsSwallowed(const KeyMessage& message) {
    // A hook may remove itself, or another one.
    const std::vector<Hook> hooks = KeyHooks();
    return std::any_of(hooks.rbegin(), hooks.rend(), [&](const Hook& hook) { return hook.ask(message); });
}

// One message for each character; true when the widget may have the last one.
bool SendCharacters(HWND window, const QString& text, LPARAM repeat) {
    const bool hadFocus = GetFocus() == window;
    bool reachedDefault = true;
    for (const char32_t character : text.toStdU32String()) {
        if (!IsWindow(window)) return false;
        if (hadFocus && GetFocus() != window) {
            // Where the first one led, the others belong, too.
            SendMessage(GetFocus(), WM_CHAR, character, repeat);
            continue;
        }
        if (IsSwallowed({window, WM_CHAR, character, repeat})) return false;
        reachedDefault = DeliverInput(window, WM_CHAR, character, repeat).reachedDefault;
    }
    return reachedDefault;
}

// Letters that several keys made together.
void SendComposed(HWND window, const QString& text) {
    // When these take the focus elsewhere, the input method sends them once more.
    static bool isSending = false;
    if (isSending) return;
    const scope::Raised sending(isSending);
    SendCharacters(window, text, 1);
}

// Most keyboards have a point on the keypad, also in countries that write fractions with a comma.
QString TextTypedInto(const WindowObject& window, const QKeyEvent& event) {
    const QString text = event.text();
    const bool isOnKeypad = (event.modifiers() & ~Qt::ShiftModifier) == Qt::KeypadModifier;
    const bool isDecimalKey = isOnKeypad && (text == QLatin1Char('.') || text == QLatin1Char(','));
    return isDecimalKey && window.decimalKey ? QString(QLatin1Char(window.decimalKey)) : text;
}

bool TranslateKey(WindowObject& window, const QKeyEvent& event) {
    const HWND target = window.handle;
    const bool plain = window.isPlain();
    const bool down = event.type() == QEvent::KeyPress;
    const int key = VirtualKeyOf(event.key());
    NoteModifiers(event.modifiers());
    NoteKey(key, down);
    if (IsBlocked(target)) return true;

    constexpr LPARAM kWasDown = LPARAM{1} << 30;
    const LPARAM repeat = std::max(event.count(), 1) | (event.isAutoRepeat() ? kWasDown : 0);
    const bool system = (event.modifiers() & Qt::AltModifier) && !(event.modifiers() & Qt::ControlModifier);
    const UINT message = !down ? WM_KEYUP : system ? WM_SYSKEYDOWN : WM_KEYDOWN;
    bool reachedDefault = true;
    if (key != 0) {
        const auto virtualKey = static_cast<WPARAM>(key);
        if (IsSwallowed({target, message, virtualKey, repeat})) return true;
        reachedDefault = DeliverInput(target, message, virtualKey, repeat).reachedDefault;
    }
    // Keys that type are the widget's when their character reaches it.
    const QString text = TextTypedInto(window, event);
    if (down && !system && !text.isEmpty()) reachedDefault = SendCharacters(target, text, repeat);
    if (down && !plain && reachedDefault && text != event.text() && IsWindow(target)) {
        GiveToWidget(window, WM_CHAR, text[0].unicode(), repeat);
        return true;
    }
    return plain || !reachedDefault || !IsWindow(target);
}

bool TranslateContextMenu(WindowObject& window, const QContextMenuEvent& event) {
    const HWND target = window.handle;
    const HWND clicked = WindowOfWidget(QApplication::widgetAt(event.globalPos()));
    const bool byMouse = event.reason() == QContextMenuEvent::Mouse;
    // A plain window asks for its menu itself when the button is released.
    if (window.isPlain() && byMouse && (!clicked || clicked == target)) return true;
    const HWND from = byMouse && clicked ? clicked : target;
    const bool plain = window.isPlain();
    const Delivery delivery = DeliverInput(target, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(from),
                                           byMouse ? PointParameter(event.globalPos()) : -1);
    return plain || !delivery.reachedDefault;
}

void TranslateActivation(HWND window, bool active) {
    const WindowObject* object = FindWindowObject(window);
    if (object && !object->isChild()) SendMessage(window, WM_ACTIVATE, active, 0);
}

// A key that comes to the top window although another one has the focus: its widget couldn't take it yet, as
// when a document came to front behind a message box. While nothing has the focus, the key is the top
// window's own.
bool TranslateLostKey(WindowObject& window, const QKeyEvent& event) {
    // A letter that no item of an open menu has.
    if (qobject_cast<QMenuBar*>(QApplication::focusWidget())) return false;
    const HWND focused = GetFocus();
    // A key that the widget ignored climbs up here, too.
    if (window.isChild() || (focused && WindowOfWidget(QApplication::focusWidget()) == focused)) return false;
    WindowObject* focus = TopLevelOf(focused) == window.handle ? FindWindowObject(focused) : &window;
    focus->client->setFocus();
    return TranslateKey(*focus, event);
}

bool TranslateFrameEvent(WindowObject& window, QEvent* event) {
    const HWND handle = window.handle;
    switch (event->type()) {
        case QEvent::Resize:
        case QEvent::Move:
            TellPlacement(handle, false);
            return false;
        case QEvent::Close:
            if (!window.hasCaption()) return false;
            event->ignore();
            if (!IsBlocked(handle)) SendMessage(handle, WM_CLOSE, 0, 0);
            return true;
        case QEvent::WindowActivate:
        case QEvent::WindowDeactivate:
            TranslateActivation(handle, event->type() == QEvent::WindowActivate);
            return false;
        case QEvent::WindowBlocked:
            // Whoever held the mouse on would keep it from the modal dialog.
            ReleaseCapture();
            return false;
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
            return TranslateLostKey(window, *static_cast<QKeyEvent*>(event));
        default:
            return false;
    }
}

}  // namespace

bool TranslateEvent(WindowObject& window, QWidget* watched, QEvent* event) {
    if (givingToWidget || FindWindowObject(window.handle) != &window) return false;
    if (watched == window.frame && TranslateFrameEvent(window, event)) return true;
    if (watched == window.frame && watched != window.client) return false;
    const HWND handle = window.handle;
    switch (event->type()) {
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
        case QEvent::MouseMove:
            return TranslateMouse(window, *static_cast<QMouseEvent*>(event));
        case QEvent::Wheel:
            return TranslateWheel(window, *static_cast<QWheelEvent*>(event));
        case QEvent::KeyPress:
        case QEvent::KeyRelease:
            // A key that the focused child ignored climbs up; it is none of the parent's.
            return GetFocus() == handle && TranslateKey(window, *static_cast<QKeyEvent*>(event));
        case QEvent::InputMethod:
            // The widget takes them itself, or shows what isn't yet a letter.
            if (window.isPlain())
                SendComposed(handle, static_cast<QInputMethodEvent*>(event)->commitString());
            return !IsWindow(handle);
        case QEvent::ContextMenu:
            return TranslateContextMenu(window, *static_cast<QContextMenuEvent*>(event));
        case QEvent::Leave:
            SendMessage(handle, WM_MOUSELEAVE, 0, 0);
            return false;
        case QEvent::FocusIn:
            NoteFocus(handle);
            return false;
        case QEvent::FocusOut:
            // A menu or a list that drops down takes the keys, not the focus.
            if (const Qt::FocusReason reason = static_cast<QFocusEvent*>(event)->reason();
                reason != Qt::PopupFocusReason && reason != Qt::MenuBarFocusReason)
                NoteFocus(WindowOfWidget(QApplication::focusWidget()));
            return false;
        default:
            return false;
    }
}

bool IsInputMessage(UINT message) {
    return (message >= WM_MOUSEMOVE && message <= WM_MOUSEWHEEL) ||
           (message >= WM_KEYDOWN && message <= WM_SYSKEYDOWN) || message == WM_CONTEXTMENU;
}

LRESULT GiveToWidget(WindowObject& window, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto give = [](QWidget* widget, QEvent* event) {
        const bool outer = std::exchange(givingToWidget, true);
        QApplication::sendEvent(widget, event);
        givingToWidget = outer;
    };
    if (message == WM_CHAR) {
        const auto character = static_cast<char32_t>(wParam);
        const QString typed = QString::fromUcs4(&character, 1);
        // Only control characters have the number of their key: a full stop has that of Delete.
        int key = typed.toUpper().at(0).unicode();
        if (character < U' ') key = QtKeyOf(static_cast<int>(wParam));
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, typed);
        give(window.client, &event);
        return 0;
    }
    if (message == WM_KEYDOWN || message == WM_KEYUP) {
        const int key = static_cast<int>(wParam);
        // Keys that type do their work with WM_CHAR.
        const bool types = key == VK_BACK || key == VK_TAB || key == VK_RETURN || key == VK_ESCAPE ||
                           key == VK_SPACE || (key >= '0' && key <= 'Z');
        if (types) return 0;
        QKeyEvent event(message == WM_KEYDOWN ? QEvent::KeyPress : QEvent::KeyRelease, QtKeyOf(key),
                        DownModifiers());
        give(window.client, &event);
        return 0;
    }
    const QPoint place(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
    QWidget* inner = window.client->childAt(place);
    QWidget* widget = inner && WindowOfWidget(inner) == window.handle ? inner : window.client;
    const auto mouse = [&](QEvent::Type type, Qt::MouseButton button, Qt::MouseButtons buttons) {
        QMouseEvent event(type, widget->mapFrom(window.client, place), window.client->mapToGlobal(place),
                          button, buttons, DownModifiers());
        give(widget, &event);
    };
    if (message == WM_MOUSEMOVE) mouse(QEvent::MouseMove, Qt::NoButton, DownButtons());
    for (const ButtonMessages& row : kButtons) {
        if (message == row.down) mouse(QEvent::MouseButtonPress, row.button, row.button);
        if (message == row.up) mouse(QEvent::MouseButtonRelease, row.button, Qt::NoButton);
        if (message == row.doubleClick && row.doubleClick != row.down)
            mouse(QEvent::MouseButtonDblClick, row.button, row.button);
    }
    return 0;
}

int AddKeyHook(KeyHook hook) {
    static int last = 0;
    KeyHooks().push_back({++last, std::move(hook)});
    return last;
}

void RemoveKeyHook(int hook) {
    std::erase_if(KeyHooks(), [hook](const Hook& entry) { return entry.id == hook; });
}

LRESULT SendCommand(HWND control, unsigned notification) {
    return SendMessage(GetParent(control), WM_COMMAND,
                       MAKEWPARAM(static_cast<unsigned>(GetDlgCtrlID(control)), notification),
                       reinterpret_cast<LPARAM>(control));
}

}  // namespace win32
