// Owners of handles: what they hold is given back when they go.
#pragma once

#include <utility>

#include "win32/win32.h"

namespace win32 {

inline void GiveBack(HGDIOBJ object) {
    DeleteObject(object);
}
inline void GiveBack(HDC created) {
    DeleteDC(created);
}
inline void GiveBack(HICON icon) {
    DestroyIcon(icon);
}
inline void GiveBack(HIMAGELIST pictures) {
    ImageList_Destroy(pictures);
}
inline void GiveBack(HMENU menu) {
    DestroyMenu(menu);
}
inline void GiveBack(HACCEL accelerators) {
    DestroyAcceleratorTable(accelerators);
}
inline void GiveBack(HWND window) {
    DestroyWindow(window);
}

template <class Handle>
class Owned {
  public:
    Owned() = default;
    explicit Owned(Handle handle) : handle_(handle) {}
    Owned(Owned&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Owned& operator=(Owned&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Owned() {
        if (handle_) GiveBack(handle_);
    }
    operator Handle() const { return handle_; }
    Handle get() const { return handle_; }

  private:
    Handle handle_ = nullptr;
};

// Stands in a device context while it lives: a font or brush that another owns, or an `Owned` of its own.
template <class Object>
class Selected {
  public:
    Selected(HDC dc, Object object)
        : dc_(dc), object_(std::move(object)), before_(SelectObject(dc, object_)) {}
    ~Selected() { SelectObject(dc_, before_); }
    Selected(const Selected&) = delete;
    Selected& operator=(const Selected&) = delete;

  private:
    HDC dc_;
    Object object_;
    decltype(SelectObject(HDC(), std::declval<Object&>())) before_;
};

// A window's surface, or without one the screen's, to measure on or to draw outside WM_PAINT.
class WindowDC {
  public:
    explicit WindowDC(HWND window = nullptr) : window_(window), dc_(GetDC(window)) {}
    ~WindowDC() { ReleaseDC(window_, dc_); }
    WindowDC(const WindowDC&) = delete;
    WindowDC& operator=(const WindowDC&) = delete;
    operator HDC() const { return dc_; }

  private:
    HWND window_;
    HDC dc_;
};

// What a window does for WM_PAINT.
class Painting {
  public:
    explicit Painting(HWND window) : window_(window), dc_(BeginPaint(window, &paint_)) {}
    ~Painting() { EndPaint(window_, &paint_); }
    Painting(const Painting&) = delete;
    Painting& operator=(const Painting&) = delete;
    operator HDC() const { return dc_; }
    const RECT& place() const { return paint_.rcPaint; }

  private:
    HWND window_;
    PAINTSTRUCT paint_;
    HDC dc_;
};

}  // namespace win32
