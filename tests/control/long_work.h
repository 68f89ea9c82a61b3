// What may happen in the messages that long work lets through.
#pragma once

#include <chrono>
#include <functional>
#include <utility>

#include "control/dialogs/progress.h"
#include "win32/win32.h"

// Does something as soon as somebody looks at the messages.
class AtFirstLook {
  public:
    explicit AtFirstLook(std::function<bool()> act) : clock_(makeClock()) {
        waiting = std::move(act);
        SetTimer(clock_, 1, 0, [](HWND window, UINT, std::uintptr_t id, DWORD) {
            const auto act = std::exchange(waiting, nullptr);
            if (act && act())
                KillTimer(window, id);
            else
                waiting = act;
        });
    }
    ~AtFirstLook() { DestroyWindow(clock_); }
    AtFirstLook(const AtFirstLook&) = delete;
    AtFirstLook& operator=(const AtFirstLook&) = delete;

    bool happened() const { return !waiting; }

  private:
    static HWND makeClock() {
        return CreateWindowEx(0, "STATIC", "", WS_POPUP, 0, 0, 4, 4, nullptr, nullptr, nullptr, nullptr);
    }
    inline static std::function<bool()> waiting;  // false: not yet
    HWND clock_;
};

inline bool pressCancel() {
    const HWND dialog = GetActiveWindow();
    if (!dialog || !GetDlgItem(dialog, IDCANCEL)) return false;
    SendMessage(dialog, WM_COMMAND, IDCANCEL, 0);
    return true;
}

// Long work looks at the messages for each row, and shows its progress at once.
class Impatient {
  public:
    Impatient() {
        using namespace std::chrono_literals;
        control::Lookout::patience = control::Progress::unnoticed = control::LoneProgress::unnoticed = 0ms;
    }
    ~Impatient() {
        control::Lookout::patience = patience_;
        control::Progress::unnoticed = unnoticed_;
        control::LoneProgress::unnoticed = unnoticedAlone_;
    }
    Impatient(const Impatient&) = delete;
    Impatient& operator=(const Impatient&) = delete;

  private:
    std::chrono::milliseconds patience_ = control::Lookout::patience;
    std::chrono::milliseconds unnoticed_ = control::Progress::unnoticed;
    std::chrono::milliseconds unnoticedAlone_ = control::LoneProgress::unnoticed;
};
