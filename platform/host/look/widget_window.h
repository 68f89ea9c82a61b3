// A Qt widget as a child window.
#pragma once

#include "win32/core/window_object.h"

namespace host {

template <class Widget>
HWND CreateWidgetWindow(std::string_view className, HWND parent, WNDPROC procedure = DefWindowProc) {
    static const bool registered = [&] {
        WNDCLASS description;
        description.lpfnWndProc = procedure;
        description.lpszClassName = className;
        return win32::RegisterWidgetClass(
            description, [](const CREATESTRUCT&, QWidget* holder) -> QWidget* { return new Widget(holder); });
    }();
    return registered ? CreateWindowEx(0, className, "", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, parent, nullptr,
                                       nullptr, nullptr)
                      : nullptr;
}

}  // namespace host
