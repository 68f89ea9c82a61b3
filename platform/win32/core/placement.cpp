/*
 * Moves, sizes, stacks, shows and enables windows by steering their Qt widgets and sending the
 * messages that a window procedure expects. The frame is the outer widget that gets placed, and
 * the client is the inner one that client coordinates refer to. SetWindowPos restacks, sets the
 * geometry, lets TellPlacement lay out and report, and leaves showing and hiding to ShowWindow.
 * Visibility is read from the style bits and not from Qt. Messages may destroy a window, so after
 * sending one the code goes on by handle or looks the object up again.
 */
#include "win32/core/placement.h"

#include <QApplication>
#include <QWidget>
#include <algorithm>

#include "win32/core/input.h"
#include "win32/core/plain_surface.h"
#include "win32/core/window_object.h"

using namespace win32;

void win32::TellPlacement(HWND window, bool isNew) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return;
    // The client has its new size only after this, and the size told below is the client's.
    if (object->isPlain()) object->surface->layOut();
    const POINT place{object->frame->x(), object->frame->y()};
    const SIZE size{object->client->width(), object->client->height()};
    const bool moved = isNew || std::exchange(object->toldPlace, place) != place;
    const bool resized = isNew || std::exchange(object->toldSize, size) != size;
    // Stored before any message goes out, so a handler that comes back here with the same
    // placement causes no second report. For a new window the exchanges above are skipped, hence
    // the plain assignments.
    object->toldPlace = place;
    object->toldSize = size;
    const WPARAM type = IsIconic(window) ? SIZE_MINIMIZED : IsZoomed(window) ? SIZE_MAXIMIZED : SIZE_RESTORED;
    // From here on only copies are used, since a handler may destroy the window. MAKELPARAM keeps
    // 16 bits of each coordinate, so x = -5 travels as 0xFFFB.
    if (moved)
        SendMessage(window, WM_MOVE, 0,
                    MAKELPARAM(static_cast<unsigned>(place.x), static_cast<unsigned>(place.y)));
    if (resized)
        SendMessage(window, WM_SIZE, type,
                    MAKELPARAM(static_cast<unsigned>(size.cx), static_cast<unsigned>(size.cy)));
}

namespace {

// Brings Qt's stacking and the layer's list of siblings into the same order.
void Restack(WindowObject& window, HWND insertAfter) {
    WindowObject* parent = FindWindowObject(window.parent);
    // A top-level window has no list of siblings here, so any insertAfter but HWND_BOTTOM just
    // raises it.
    if (!parent) {
        if (insertAfter == HWND_BOTTOM)
            window.frame->lower();
        else
            window.frame->raise();
        return;
    }
    std::vector<HWND>& siblings = parent->children;
    // Taken out first, so that a window named as its own neighbour isn't found and goes to the
    // top.
    std::erase(siblings, window.handle);
    // The list runs from top to bottom: in A, B, C, putting C after A gives A, C, B. HWND_TOP or a
    // window with another parent isn't found and leads to the front.
    const auto above = std::ranges::find(siblings, insertAfter);
    if (insertAfter == HWND_BOTTOM) {
        siblings.push_back(window.handle);
        window.frame->lower();
    } else if (above == siblings.end()) {
        siblings.insert(siblings.begin(), window.handle);
        window.frame->raise();
    } else {
        siblings.insert(above + 1, window.handle);
        window.frame->stackUnder(FindWindowObject(insertAfter)->frame);
    }
}

// A handle without a widget stands for the screen, whose origin is (0, 0); MapWindowPoints relies
// on this for null.
QPoint ScreenOrigin(HWND window) {
    const QWidget* client = ClientWidget(window);
    return client ? client->mapToGlobal(QPoint(0, 0)) : QPoint(0, 0);
}

void ShowFrame(WindowObject& window, int command) {
    QWidget& frame = *window.frame;
    switch (command) {
        case SW_SHOWMINIMIZED:
            frame.showMinimized();
            return;
        case SW_MAXIMIZE:
            frame.showMaximized();
            return;
        case SW_SHOWNORMAL:
        case SW_RESTORE:
            // Without a caption the window is simply shown, by way of the default case.
            if (window.hasCaption()) {
                frame.showNormal();
                return;
            }
            [[fallthrough]];
        default:
            // Written each time, so that one SW_SHOWNOACTIVATE doesn't keep later calls from
            // activating the window.
            frame.setAttribute(Qt::WA_ShowWithoutActivating, command == SW_SHOWNOACTIVATE);
            frame.show();
    }
}

// Whether the focus comes back to the window, or into it, once the window around it is active again.
bool AwaitsFocus(const WindowObject& window) {
    // In an active window the focus is real and GetFocus finds it. Otherwise Qt remembers in the
    // top-level widget who gets it back.
    const QWidget* next = window.frame->isActiveWindow() ? nullptr : window.frame->window()->focusWidget();
    return window.isChild() && next && (next == window.frame || window.frame->isAncestorOf(next));
}

}  // namespace

bool SetWindowPos(HWND window, HWND insertAfter, int x, int y, int width, int height, UINT flags) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return false;
    QRect place = object->frame->geometry();
    if (!(flags & SWP_NOMOVE)) place.moveTopLeft(QPoint(x, y));
    // Negative sizes count as 0.
    if (!(flags & SWP_NOSIZE)) place.setSize(QSize(std::max(width, 0), std::max(height, 0)));
    if (!(flags & SWP_NOZORDER)) Restack(*object, insertAfter);
    if (place != object->frame->geometry()) {
        // A child counts as placed by its caller after any change, a top-level window only when
        // its size changes and not when it merely moves.
        object->placedByCaller |= object->isChild() || place.size() != object->frame->size();
        // Bounds that a dialog's layout has set don't bind the caller.
        object->frame->setMinimumSize(0, 0);
        object->frame->setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
        object->frame->setGeometry(place);
    }
    // Called even if the geometry stayed, since TellPlacement compares with what it told last and
    // sends nothing without news.
    TellPlacement(window, false);
    if (flags & SWP_SHOWWINDOW) ShowWindow(window, (flags & SWP_NOACTIVATE) ? SW_SHOWNOACTIVATE : SW_SHOW);
    if (flags & SWP_HIDEWINDOW) ShowWindow(window, SW_HIDE);
    return true;
}

bool MoveWindow(HWND window, int x, int y, int width, int height, bool repaint) {
    return SetWindowPos(window, nullptr, x, y, width, height,
                        SWP_NOZORDER | SWP_NOACTIVATE | (repaint ? 0 : SWP_NOREDRAW));
}

bool BringWindowToTop(HWND window) {
    return SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
}

// Returns whether the window was visible before, not whether the call worked.
bool ShowWindow(HWND window, int command) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return false;
    const bool wasVisible = (object->style & WS_VISIBLE) != 0;
    const bool show = command != SW_HIDE;
    if (wasVisible != show) {
        SendMessage(window, WM_SHOWWINDOW, show, 0);
        object = FindWindowObject(window);
        if (!object) return wasVisible;
    }
    if (show) {
        object->style |= WS_VISIBLE;
        ShowFrame(*object, command);
        // Paint passes skip a hidden window, so its picture may be stale and everything is painted
        // anew, children included.
        if (!wasVisible) RedrawWindow(window, nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_ALLCHILDREN);
        if (!object->isChild() && command != SW_SHOWNOACTIVATE && command != SW_SHOWMINIMIZED)
            object->frame->activateWindow();
        TellPlacement(window, false);
    } else {
        // Cleared before the widget goes, so that whatever runs during the hiding already finds
        // the window invisible.
        object->style &= ~WS_VISIBLE;
        // Asked before hiding, because afterwards the frame is no longer the active window.
        const bool wasActive = !object->isChild() && object->frame->isActiveWindow();
        // Else it would go to whatever comes first in the window, such as another document.
        QWidget* heir = AwaitsFocus(*object) ? ClientWidget(object->parent) : nullptr;
        // Must come before hide, which makes Qt pass the focus on by its own choice.
        if (heir) heir->setFocus();
        object->frame->hide();
        // Not every desktop gives the place back by itself.
        if (wasActive && IsWindowVisible(object->owner)) SetForegroundWindow(object->owner);
        object = FindWindowObject(window);
        if (!object) return wasVisible;
        // Keys must not go on to a hidden window, so focus in it or below it moves to the parent.
        if (GetFocus() == window || IsChild(window, GetFocus())) SetFocus(object->parent);
    }
    return wasVisible;
}

// Unlike IsDrawable this ignores the redraw flag, so a window with redraw off still counts as
// visible.
bool IsWindowVisible(HWND window) {
    while (const WindowObject* object = FindWindowObject(window)) {
        if (!(object->style & WS_VISIBLE)) return false;
        if (!object->isChild()) return true;
        window = object->parent;
    }
    return false;
}

bool EnableWindow(HWND window, bool enable) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return false;
    const bool wasDisabled = (object->style & WS_DISABLED) != 0;
    // The two flags are opposites, so unequal means nothing to do: an enabled window (wasDisabled
    // false) that is to be enabled (true) returns here without a message.
    if (wasDisabled != enable) return wasDisabled;
    object->style = enable ? object->style & ~WS_DISABLED : object->style | WS_DISABLED;
    // A plain window's children keep their looks while it takes no input.
    if (!object->isPlain()) object->frame->setEnabled(enable);
    if (!enable && GetFocus() == window) SetFocus(nullptr);
    // Capture is also taken from windows below this one, whereas focus is taken only from the
    // window itself.
    if (!enable && (GetCapture() == window || IsChild(window, GetCapture()))) ReleaseCapture();
    SendMessage(window, WM_ENABLE, enable, 0);
    return wasDisabled;
}

bool IsWindowEnabled(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    if (!object || (object->style & WS_DISABLED)) return false;
    // A dialog disables the windows that it holds back.
    const QWidget* dialog = QApplication::activeModalWidget();
    // A dialog holds back top-level frames only. A child answers by its own style bit, and its
    // parents aren't asked.
    return !dialog || !object->frame->isWindow() || dialog == object->frame ||
           dialog->isAncestorOf(object->frame);
}

bool IsIconic(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    return object && object->frame->isMinimized();
}

bool IsZoomed(HWND window) {
    const WindowObject* object = FindWindowObject(window);
    return object && object->frame->isMaximized();
}

// For an unknown window the rectangle is emptied, while GetWindowRect leaves its argument as it
// was.
bool GetClientRect(HWND window, RECT* rect) {
    const QWidget* client = ClientWidget(window);
    *rect = client ? RECT{0, 0, client->width(), client->height()} : RECT{};
    return client != nullptr;
}

bool GetWindowRect(HWND window, RECT* screenRect) {
    const WindowObject* object = FindWindowObject(window);
    if (!object) return false;
    // Qt's widget coordinates begin inside the desktop's frame, so the title bar of a top-level
    // window isn't part of the result.
    const QPoint corner = object->frame->mapToGlobal(QPoint(0, 0));
    *screenRect = {corner.x(), corner.y(), corner.x() + object->frame->width(),
                   corner.y() + object->frame->height()};
    return true;
}

bool ClientToScreen(HWND window, POINT* point) {
    // An unknown handle is refused here, because MapWindowPoints would take it for the screen and
    // leave the point unchanged.
    if (!IsWindow(window)) return false;
    MapWindowPoints(window, nullptr, point, 1);
    return true;
}

bool ScreenToClient(HWND window, POINT* point) {
    if (!IsWindow(window)) return false;
    MapWindowPoints(nullptr, window, point, 1);
    return true;
}

int MapWindowPoints(HWND from, HWND to, POINT* points, unsigned count) {
    // With origins at (100, 50) and (30, 20) the shift is (70, 30), and the point (5, 5) becomes
    // (75, 35). The shift is also the result, x in the low word, so 0 may just mean that both
    // origins agree.
    const QPoint shift = ScreenOrigin(from) - ScreenOrigin(to);
    for (unsigned i = 0; i < count; ++i) points[i] = {points[i].x + shift.x(), points[i].y + shift.y()};
    return static_cast<int>(MAKELONG(static_cast<unsigned>(shift.x()), static_cast<unsigned>(shift.y())));
}
