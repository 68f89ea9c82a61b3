// A retrieval that goes on, or the last one with what became of it. Others who ask for the rows are told
// something meanwhile: that is no result of the retrieval.
#pragma once

#include "control/data/memory_room.h"
#include "control/data/missing.h"
#include "database/cursor.h"
#include "scope/raised.h"

namespace control {

class Retrieval {
  public:
    // It runs until what this returns is gone.
    [[nodiscard]] scope::Raised begin() {
        *this = Retrieval();
        return scope::Raised(isRunning_);
    }
    // Without a reason somebody has enough of what came. The first one holds.
    void stop(std::string why = {}) {
        if (!stops_++) whyStopped_ = std::move(why);
    }

    // Stopped, or ended because the rows that came take too much memory.
    bool isOver() {
        if (!isStopped() && memory_.isShort()) {
            error = kDbNoMemory;
            stop(error);
        }
        return isStopped();
    }

    bool isRunning() const { return isRunning_; }
    bool isStopped() const { return stops_ > 0; }
    int stops() const { return stops_; }  // what goes on after one ends with the next
    const std::string& whyStopped() const { return whyStopped_; }
    zve::Missing missing() const { return MissingSince(whyStopped_); }

    std::string error{};  // empty: nothing has failed

  private:
    bool isRunning_ = false;
    int stops_ = 0;
    std::string whyStopped_{};
    MemoryRoom memory_{};
};

}  // namespace control
