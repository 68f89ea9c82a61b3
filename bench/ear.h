// Hears how long the program is deaf during some work: the longest time between two looks at the messages.
#pragma once

#include <QTimer>
#include <functional>

#include "timing.h"
#include "win32/win32.h"

inline double milliseconds(Clock::duration time) {
    return std::chrono::duration<double, std::milli>(time).count();
}

// Fires whenever somebody looks at the messages.
class Ear {
  public:
    Ear() {
        QObject::connect(&timer_, &QTimer::timeout, [this] { hear(); });
        timer_.start(0);
    }
    void listen(const char* what, const std::function<void()>& work) {
        longest_ = {};
        last_ = Clock::now();
        const auto start = last_;
        work();
        hear();
        const auto took = Clock::now() - start;
        // What the work left behind: painting, and what is done a little at a time.
        const std::chrono::milliseconds afterwards(OnlySmallest() ? 0 : 300);
        const auto longest = longest_;
        longest_ = {};
        for (const auto end = Clock::now() + afterwards; Clock::now() < end;) PumpMessages();
        std::printf("%-34s %10.1f %10.1f %10.1f\n", what, milliseconds(took), milliseconds(longest),
                    milliseconds(longest_));
    }

  private:
    void hear() {
        longest_ = std::max(longest_, Clock::now() - last_);
        last_ = Clock::now();
    }
    QTimer timer_;
    Clock::time_point last_ = Clock::now();
    Clock::duration longest_{};
};
