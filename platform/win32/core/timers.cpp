#include "win32/core/timers.h"

#include <QElapsedTimer>
#include <QTimer>
#include <map>
#include <memory>

#include "win32/window.h"

namespace {

using TimerKey = std::pair<HWND, std::uintptr_t>;
// A timer may be ended while it runs, so Qt deletes it when it is done.
struct DeleteLater {
    void operator()(QTimer* timer) const {
        timer->stop();
        timer->deleteLater();
    }
};
using Timers = std::map<TimerKey, std::unique_ptr<QTimer, DeleteLater>>;

Timers& AllTimers() {
    static Timers timers;
    return timers;
}

// Timers without a window get numbers of their own.
std::uintptr_t FreeId() {
    static std::uintptr_t last = 0;
    while (AllTimers().contains({nullptr, ++last})) {
    }
    return last;
}

}  // namespace

std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC procedure) {
    if (window && !IsWindow(window)) return 0;
    if (!window) {
        if (!procedure) return 0;
        if (!AllTimers().contains({nullptr, id})) id = FreeId();
    }
    std::unique_ptr<QTimer, DeleteLater> timer(new QTimer);
    QObject::connect(timer.get(), &QTimer::timeout, [window, id, procedure, self = timer.get()] {
        // Begun anew it also ticks in a loop that this tick runs, such as a dialog's.
        self->start();
        if (procedure)
            procedure(window, WM_TIMER, id, GetTickCount());
        else
            SendMessage(window, WM_TIMER, id, 0);
    });
    timer->start(static_cast<int>(milliseconds));
    AllTimers()[{window, id}] = std::move(timer);
    return window && id == 0 ? 1 : id;
}

bool KillTimer(HWND window, std::uintptr_t id) {
    return AllTimers().erase({window, id}) > 0;
}

DWORD GetTickCount() {
    static const QElapsedTimer clock = [] {
        QElapsedTimer started;
        started.start();
        return started;
    }();
    return static_cast<DWORD>(clock.elapsed());
}

void win32::KillTimersOf(HWND window) {
    Timers& timers = AllTimers();
    timers.erase(timers.lower_bound({window, 0}), timers.upper_bound({window, UINTPTR_MAX}));
}
