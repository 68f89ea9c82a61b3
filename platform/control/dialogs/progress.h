// Long work lets the program live meanwhile. Whoever looks at the messages may find anything changed
// afterwards.
#pragma once

#include <chrono>
#include <string>

#include "control/layout/filled_rows.h"
#include "win32/win32.h"

namespace control {

// Looks at the messages so often that nobody notices the time between.
class Lookout {
  public:
    bool isDue() const { return Clock::now() - last_ >= patience; }
    void look() {
        const FilledRows::Pause withAllRows;
        PumpMessages();
        last_ = Clock::now();
    }
    void lookIfDue() {
        if (isDue()) look();
    }
    inline static std::chrono::milliseconds patience{20};

  private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point last_ = Clock::now();
};

// A Lookout that also shows how far the work is, and lets the person stop it. Short work shows nothing.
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
        if (goesOn_ && lookout_.isDue()) show(text());
        return goesOn_;
    }
    bool goesOn() {
        return goesOn([] { return std::string(); });
    }
    inline static std::chrono::milliseconds unnoticed{300};

  private:
    void show(const std::string& text);

    HWND owner_;
    std::string title_, beginning_;
    HWND dialog_ = nullptr;
    Lookout lookout_;
    std::chrono::steady_clock::time_point begun_ = std::chrono::steady_clock::now();
    bool goesOn_ = true;
};

// Work that nothing may disturb: all input waits, first in its queue, and then behind a dialog that lets the
// person cancel. That stays until the work has ended.
class LoneProgress {
  public:
    LoneProgress(HWND owner, std::string_view title) : owner_(owner), title_(title) {}
    ~LoneProgress() { DestroyWindow(dialog_); }
    LoneProgress(const LoneProgress&) = delete;
    LoneProgress& operator=(const LoneProgress&) = delete;

    // As for Progress.
    template <class Text>
    bool goesOn(const Text& text) {
        if (lookout_.isDue() && Clock::now() - begun_ >= unnoticed) show(text());
        return goesOn_;
    }
    inline static std::chrono::milliseconds unnoticed{500};

  private:
    using Clock = std::chrono::steady_clock;
    void show(const std::string& text);

    HWND owner_;
    std::string title_;
    HWND dialog_ = nullptr;
    Lookout lookout_;
    Clock::time_point begun_ = Clock::now();
    bool goesOn_ = true;
};

}  // namespace control
