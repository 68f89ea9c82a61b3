// Tells how far a long work is, and lets the program live meanwhile. A short one shows nothing.
#pragma once

#include <string>

#include "win32/win32.h"

namespace control {

class Progress {
  public:
    Progress(HWND owner, std::string_view title, std::string_view beginning)
        : owner_(owner), title_(title), beginning_(beginning) {}
    ~Progress() { DestroyWindow(dialog_); }
    Progress(const Progress&) = delete;
    Progress& operator=(const Progress&) = delete;

    // False: the person cancelled, or the owner is gone. `text` is asked only now and then.
    template <class Text>
    bool goesOn(const Text& text) {
        constexpr DWORD kUnnoticed = 300, kPatience = 50;
        const DWORD patience = dialog_ ? kPatience : kUnnoticed;
        if (GetTickCount() - last_ >= patience) show(text());
        return !dialog_ || IsWindow(dialog_);
    }

  private:
    void show(const std::string& text);

    HWND owner_;
    std::string title_, beginning_;
    HWND dialog_ = nullptr;
    DWORD last_ = GetTickCount();
};

}  // namespace control
