// Tells how far a long work is, and lets the program live meanwhile.
#pragma once

#include <string>

#include "win32/win32.h"

namespace control {

class Progress {
  public:
    Progress(HWND owner, std::string_view title, std::string_view beginning);
    ~Progress() { DestroyWindow(dialog_); }
    Progress(const Progress&) = delete;
    Progress& operator=(const Progress&) = delete;

    // False: the person cancelled, or the owner is gone. `text` is asked only now and then.
    template <class Text>
    bool goesOn(const Text& text) {
        constexpr DWORD kPatience = 50;
        if (GetTickCount() - last_ >= kPatience) show(text());
        return IsWindow(dialog_);
    }

  private:
    void show(const std::string& text);

    HWND dialog_;
    DWORD last_ = 0;
};

}  // namespace control
