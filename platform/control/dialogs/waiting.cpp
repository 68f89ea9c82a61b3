#include "control/dialogs/waiting.h"

#include <chrono>
#include <memory>
#include <optional>

#include "control/dialogs/progress.h"
#include "database/patience.h"

namespace control {
namespace {

// What belongs to the same command would only wait for the same server again: all of it is refused until the
// person can do something else.
bool isRefused = false;

void AllowAgain(HWND, UINT, std::uintptr_t id, DWORD) {
    isRefused = false;
    KillTimer(nullptr, id);
}

class Waiting {
  public:
    Waiting() = default;
    ~Waiting() {
        if (wasCancelled_) SetTimer(nullptr, 0, 0, AllowAgain);
    }
    Waiting(const Waiting&) = delete;
    Waiting& operator=(const Waiting&) = delete;

    bool goesOn() {
        constexpr std::chrono::milliseconds kUsual{300};  // of most answers: they cost nothing more
        if (isRefused && !wasCancelled_) return false;
        if (!progress_ && Clock::now() - begun_ < kUsual) return true;
        if (!progress_) progress_.emplace(GetActiveWindow(), "Database");
        if (!progress_->goesOn([] { return std::string("Waiting for the database..."); }))
            isRefused = wasCancelled_ = true;
        return !wasCancelled_;
    }

  private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point begun_ = Clock::now();
    std::optional<LoneProgress> progress_;
    bool wasCancelled_ = false;
};

}  // namespace

void LiveWhileServersWork() {
    kxvmDbWhileServersWork(
        [] { return [waiting = std::make_shared<Waiting>()] { return waiting->goesOn(); }; });
}

}  // namespace control
