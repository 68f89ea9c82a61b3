// What windows do with messages that their procedures leave alone.
#include <QWidget>

#include "win32/core/input.h"
#include "win32/core/messages.h"
#include "win32/core/painting.h"
#include "win32/core/plain_surface.h"
#include "win32/core/scroll_bars.h"
#include "win32/core/window_object.h"
#include "win32/gdi.h"
#include "win32/gdi/qt_bridge.h"

using namespace win32;

namespace {

LRESULT EraseBackground(const WindowObject& window, HDC dc) {
    const HBRUSH brush = window.windowClass->description.hbrBackground;
    RECT client;
    GetClientRect(window.handle, &client);
    return brush && FillRect(dc, client, brush);
}

LRESULT SetText(WindowObject& window, const char* text) {
    window.text = text ? text : "";
    if (window.hasCaption()) window.frame->setWindowTitle(QString::fromStdString(window.text));
    return TRUE;
}

LRESULT SetRedraw(WindowObject& window, bool redraw) {
    window.redraw = redraw;
    window.frame->setUpdatesEnabled(redraw);
    // What became invalid meanwhile still waits.
    if (redraw && window.isPlain())
        AddInvalid(window.handle, QRegion(window.surface->invalid), window.surface->erase);
    return 0;
}

LRESULT SetFont(WindowObject& window, HFONT font) {
    window.font = font;
    if (!window.isPlain()) window.client->setFont(ToQFont(font));
    return 0;
}

// The parent has the first word, the window's class the last.
LRESULT ChooseCursor(HWND window, WPARAM wParam, LPARAM lParam) {
    const WindowObject* object = FindWindowObject(window);
    if (object->isChild() && SendMessage(object->parent, WM_SETCURSOR, wParam, lParam)) return TRUE;
    object = FindWindowObject(window);
    if (!object || reinterpret_cast<HWND>(wParam) != window) return FALSE;
    const HCURSOR cursor = object->windowClass->description.hCursor;
    if (!cursor) return FALSE;
    SetCursor(cursor);
    return TRUE;
}

LRESULT AskForMenu(HWND window, LPARAM place) {
    POINT point{GET_X_LPARAM(place), GET_Y_LPARAM(place)};
    ClientToScreen(window, &point);
    return SendMessage(window, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(window),
                       MAKELPARAM(static_cast<unsigned>(point.x), static_cast<unsigned>(point.y)));
}

}  // namespace

LRESULT DefWindowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    WindowObject* object = FindWindowObject(window);
    if (!object) return 0;
    if (IsInputMessage(message)) {
        if (ClaimDelivery(window, message, lParam) && !object->isPlain()) return 0;
        if (!object->isPlain()) return GiveToWidget(*object, message, wParam, lParam);
    }
    switch (message) {
        case WM_CLOSE:
            DestroyWindow(window);
            return 0;
        case WM_PAINT: {
            PAINTSTRUCT paint;
            BeginPaint(window, &paint);
            EndPaint(window, &paint);
            return 0;
        }
        case WM_ERASEBKGND:
            return EraseBackground(*object, reinterpret_cast<HDC>(wParam));
        case WM_SETTEXT:
            return SetText(*object, reinterpret_cast<const char*>(lParam));
        case WM_GETTEXT:
            if (auto* text = reinterpret_cast<std::string*>(lParam)) *text = object->text;
            return static_cast<LRESULT>(object->text.size());
        case WM_GETTEXTLENGTH:
            return static_cast<LRESULT>(object->text.size());
        case WM_SETICON:
            object->frame->setWindowIcon(QPixmap::fromImage(ToQImage(reinterpret_cast<HICON>(lParam))));
            return 0;
        case WM_SETREDRAW:
            return SetRedraw(*object, wParam != 0);
        case WM_SETFONT:
            return SetFont(*object, reinterpret_cast<HFONT>(wParam));
        case WM_GETFONT:
            return reinterpret_cast<LRESULT>(object->font);
        case WM_SETCURSOR:
            return ChooseCursor(window, wParam, lParam);
        case WM_MOUSEACTIVATE:
            return object->isChild() ? SendMessage(object->parent, message, wParam, lParam) : MA_ACTIVATE;
        case WM_ACTIVATE:
            if (wParam && !object->frame->focusWidget()) SetFocus(window);
            return 0;
        case WM_MOUSEWHEEL:
            return TurnWheel(*object, wParam, lParam);
        case WM_RBUTTONUP:
            return AskForMenu(window, lParam);
        case WM_CONTEXTMENU:
            return object->isChild() ? SendMessage(object->parent, message, wParam, lParam) : 0;
        case WM_QUERYENDSESSION:
            return TRUE;
        default:
            return 0;
    }
}
