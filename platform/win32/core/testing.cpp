#include "win32/testing.h"

#include <QApplication>
#include <QClipboard>
#include <QDropEvent>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMenu>
#include <QMimeData>
#include <QMouseEvent>
#include <QPixmap>
#include <QPointer>
#include <QWheelEvent>
#include <QWidget>
#include <QWindow>

#include "win32/core/kept_input.h"
#include "win32/core/keys.h"
#include "win32/core/qt_values.h"
#include "win32/core/window_object.h"
#include "win32/gdi.h"
#include "win32/gdi/qt_bridge.h"

using namespace win32;

namespace {

Qt::KeyboardModifiers ModifiersOf(WPARAM keys) {
    Qt::KeyboardModifiers modifiers;
    modifiers.setFlag(Qt::ShiftModifier, keys & MK_SHIFT);
    modifiers.setFlag(Qt::ControlModifier, keys & MK_CONTROL);
    return modifiers;
}

Qt::MouseButton QtButton(MouseButton button) {
    return button == MouseButton::Left ? Qt::LeftButton : Qt::RightButton;
}

// As Qt does for presses that come from the desktop.
void FocusPressed(QWidget* widget) {
    for (; widget && !widget->hasFocus(); widget = widget->isWindow() ? nullptr : widget->parentWidget()) {
        if (!widget->isEnabled() || (widget->focusPolicy() & Qt::ClickFocus) != Qt::ClickFocus) continue;
        widget->setFocus(Qt::MouseFocusReason);
        return;
    }
}

void SendMouse(HWND window, QPoint place, QEvent::Type type, Qt::MouseButton button, Qt::MouseButtons buttons,
               WPARAM keys, quint64 time = 0) {
    QWidget* client = ClientWidget(window);
    if (!client) return;
    if (IsInputKept()) {  // the desktop's window decides what waits
        const QWidget* top = client->window();
        QMouseEvent event(type, client->mapTo(top, place), client->mapToGlobal(place), button, buttons,
                          ModifiersOf(keys));
        QApplication::sendEvent(top->windowHandle(), &event);
        return;
    }
    static QPointer<QWidget> pressed;
    // A drag stays with what was pressed, also beyond its edge.
    const bool isBeyond = type != QEvent::MouseButtonPress && !client->rect().contains(place);
    QWidget* inner = isBeyond ? pressed.data() : client->childAt(place);
    QWidget* widget = inner && WindowOfWidget(inner) == window ? inner : client;
    if (type == QEvent::MouseButtonPress) {
        pressed = widget;
        FocusPressed(widget);
    }
    QMouseEvent event(type, widget->mapFrom(client, place), client->mapToGlobal(place), button, buttons,
                      ModifiersOf(keys));
    event.setTimestamp(time);
    QApplication::sendEvent(widget, &event);
}

void SendKey(QEvent::Type type, int key, Qt::KeyboardModifiers modifiers, const QString& text) {
    QWidget* client = GetFocus() ? ClientWidget(GetFocus()) : QApplication::activeWindow();
    if (!client) return;
    QWidget* widget = client->focusProxy() ? client->focusProxy() : client;
    // A label that is being edited has a field of its own.
    QWidget* focused = QApplication::focusWidget();
    if (focused && client->isAncestorOf(focused) && WindowOfWidget(focused) == GetFocus()) widget = focused;
    // A dialog that Qt builds is no window of ours, but holds back all others.
    const QWidget* dialog = QApplication::activeModalWidget();
    if (focused && dialog && (dialog == client || !dialog->isAncestorOf(client)) &&
        dialog->isAncestorOf(focused))
        widget = focused;
    // The open list of a box takes all keys, and so does a menu.
    if (QWidget* popup = QApplication::activePopupWidget()) {
        if (popup->focusWidget())
            widget = popup->focusWidget();
        else if (qobject_cast<QMenu*>(popup))
            widget = popup;
    }
    QKeyEvent event(type, key, modifiers, text);
    // The desktop's window decides what waits.
    QObject* receiver = widget;
    if (IsInputKept()) receiver = widget->window()->windowHandle();
    QApplication::sendEvent(receiver, &event);
}

QString TextOfKey(int virtualKey, Qt::KeyboardModifiers modifiers) {
    const bool letter = virtualKey >= 'A' && virtualKey <= 'Z';
    if (letter && (modifiers & Qt::ControlModifier)) return QString(QChar(virtualKey - 'A' + 1));
    if (letter) return QString(QChar(modifiers & Qt::ShiftModifier ? virtualKey : virtualKey + ('a' - 'A')));
    const bool types = (virtualKey >= '0' && virtualKey <= '9') || virtualKey == VK_SPACE ||
                       virtualKey == VK_RETURN || virtualKey == VK_BACK || virtualKey == VK_TAB ||
                       virtualKey == VK_ESCAPE;
    return types ? QString(QChar(virtualKey)) : QString();
}

}  // namespace

void MouseMove(HWND window, int x, int y, WPARAM keys) {
    SendMouse(window, {x, y}, QEvent::MouseMove, Qt::NoButton, DownButtons(), keys);
}

void MousePress(HWND window, int x, int y, MouseButton button, WPARAM keys) {
    SendMouse(window, {x, y}, QEvent::MouseButtonPress, QtButton(button), DownButtons() | QtButton(button),
              keys);
}

void MouseRelease(HWND window, int x, int y, MouseButton button, WPARAM keys) {
    SendMouse(window, {x, y}, QEvent::MouseButtonRelease, QtButton(button), DownButtons() & ~QtButton(button),
              keys);
}

void MouseClick(HWND window, int x, int y, MouseButton button, WPARAM keys) {
    MousePress(window, x, y, button, keys);
    MouseRelease(window, x, y, button, keys);
}

void MouseWheel(HWND window, int x, int y, int notches) {
    QWidget* client = ClientWidget(window);
    const QPoint place(x, y), turned(0, 120 * notches);
    QWidget* inner = client->childAt(place);
    QWidget* widget = inner ? inner : client;
    QWheelEvent event(widget->mapFrom(client, place), client->mapToGlobal(place), {}, turned, Qt::NoButton,
                      Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(widget, &event);
}

void MousePressTwice(HWND window, int x, int y) {
    for (const quint64 time : {1, 2}) {
        SendMouse(window, {x, y}, QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton, 0, time);
        MouseRelease(window, x, y);
    }
}

void MouseDoubleClick(HWND window, int x, int y, MouseButton button, WPARAM keys) {
    MouseClick(window, x, y, button, keys);
    MouseSecondClick(window, x, y, button, keys);
}

void MouseSecondClick(HWND window, int x, int y, MouseButton button, WPARAM keys) {
    SendMouse(window, {x, y}, QEvent::MouseButtonDblClick, QtButton(button), DownButtons() | QtButton(button),
              keys);
    // No hand is quite still.
    SendMouse(window, {x, y}, QEvent::MouseMove, Qt::NoButton, DownButtons() | QtButton(button), keys);
    MouseRelease(window, x, y, button, keys);
}

void KeyPress(int virtualKey, WPARAM keys) {
    const Qt::KeyboardModifiers modifiers = ModifiersOf(keys);
    const QString text = TextOfKey(virtualKey, modifiers);
    SendKey(QEvent::KeyPress, QtKeyOf(virtualKey), modifiers, text);
    SendKey(QEvent::KeyRelease, QtKeyOf(virtualKey), modifiers, text);
    NoteModifiers({});
}

static void Type(std::string_view text, Qt::KeyboardModifiers modifiers) {
    for (const char32_t character : ToQString(text).toStdU32String()) {
        const QString typed = QString::fromUcs4(&character, 1);
        const int key = typed.toUpper().at(0).unicode();
        SendKey(QEvent::KeyPress, key, modifiers, typed);
        SendKey(QEvent::KeyRelease, key, modifiers, typed);
    }
}

void TypeText(std::string_view text) {
    Type(text, {});
}

void TypeOnKeypad(std::string_view text) {
    Type(text, Qt::KeypadModifier);
}

void ComposeText(std::string_view text, std::string_view shownBefore) {
    QWidget* client = ClientWidget(GetFocus());
    if (!client) return;
    QInputMethodEvent shown(ToQString(shownBefore), {}), event;
    event.setCommitString(ToQString(text));
    if (!shownBefore.empty()) QApplication::sendEvent(client, &shown);
    QApplication::sendEvent(client, &event);
}

bool DropText(HWND window, int x, int y, std::string_view text) {
    QWidget* client = ClientWidget(window);
    QWidget* widget = client ? client->childAt(x, y) : nullptr;
    if (!widget) widget = client;
    if (!widget) return false;
    const QPoint place = widget->mapFrom(client, QPoint(x, y));
    QMimeData data;
    data.setText(ToQString(text));
    QDragEnterEvent enters(place, Qt::CopyAction, &data, Qt::LeftButton, {});
    QDropEvent drops(place, Qt::CopyAction, &data, Qt::LeftButton, {});
    return QApplication::sendEvent(widget, &enters) && enters.isAccepted() &&
           QApplication::sendEvent(widget, &drops) && drops.isAccepted();
}

void CopyPicture(std::string_view file, std::string_view html) {
    auto* data = new QMimeData;
    data->setImageData(ReadPicture(file));
    if (!html.empty()) data->setHtml(ToQString(html));
    QApplication::clipboard()->setMimeData(data);
}

bool SaveWindowPicture(HWND window, std::string_view path) {
    if (!IsWindow(window)) return false;
    RedrawWindow(window, nullptr, nullptr, RDW_ALLCHILDREN | RDW_UPDATENOW);
    const WindowObject* object = FindWindowObject(window);
    return object && object->frame->grab().save(ToQString(path));
}

std::string ShownCaption(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    return object ? object->frame->windowTitle().toStdString() : "";
}
