#include "painter/views/window.h"

#include "resources/resources.h"

bool KXWnd::createWindow(const char* className, DWORD style, HWND parent) {
    WNDCLASS description;
    description.style = CS_VREDRAW | CS_HREDRAW | CS_DBLCLKS;
    description.lpfnWndProc = staticWndProc;
    description.windowWords = 1;
    description.hCursor = LoadCursor(nullptr, IDC_ARROW);
    description.hbrBackground = GetSysColorBrush(COLOR_WINDOW);
    description.lpszClassName = className;
    // Refused when the class is there already.
    RegisterClass(description);
    CreateWindowEx(0, className, "", style | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, 0, 0, 0, 0, parent, nullptr,
                   zvResources(), this);
    return window_ != nullptr;
}

LRESULT KXWnd::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    return DefWindowProc(window_, message, wParam, lParam);
}

LRESULT KXWnd::staticWndProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* object = reinterpret_cast<KXWnd*>(GetWindowLong(window, 0));
    if (!object && message == WM_CREATE) {
        object = static_cast<KXWnd*>(reinterpret_cast<const CREATESTRUCT*>(lParam)->lpCreateParams);
        SetWindowLong(window, 0, reinterpret_cast<std::intptr_t>(object));
        object->window_ = window;
        object->heldByWindow_ = object->shared_from_this();
    }
    if (!object) return DefWindowProc(window, message, wParam, lParam);
    // A handler may destroy the window; its object then goes when the outermost handler is done.
    const std::shared_ptr<KXWnd> alive = object->shared_from_this();
    const LRESULT answer = object->windowProc(message, wParam, lParam);
    if (message == WM_NCDESTROY) {
        SetWindowLong(window, 0, 0);
        object->window_ = nullptr;
        object->heldByWindow_.reset();
    }
    return answer;
}
