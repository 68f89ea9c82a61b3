// An object behind a window: gets its messages, and lives at least as long as it.
#pragma once

#include <memory>

#include "win32/win32.h"

class KXWnd : public std::enable_shared_from_this<KXWnd> {
  public:
    KXWnd() = default;
    virtual ~KXWnd() = default;
    KXWnd(const KXWnd&) = delete;
    KXWnd& operator=(const KXWnd&) = delete;

    // Null before the window is made and after its last message.
    HWND window() const { return window_; }

  protected:
    // Makes the window; a shared_ptr must own the object already. False when there is no window.
    bool createWindow(const char* className, DWORD style, HWND parent);
    virtual LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam);

  private:
    static LRESULT staticWndProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    HWND window_ = nullptr;
    std::shared_ptr<KXWnd> heldByWindow_;
};
