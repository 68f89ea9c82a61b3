// How far the control has followed the design. Messages come through while it does, and may change that
// again.
#pragma once

#include "scope/raised.h"

namespace preview {

class FollowedDesign {
  public:
    struct State {
        unsigned object = 1, reports = 1, change = 1;
    };

    void changed() { ++now_.change; }
    void replaced() { ++now_.object; }         // by another object
    void reportsChanged() { ++now_.reports; }  // objects that it shows within it
    // What the preview changes of it shows there already.
    template <typename Change>
    void changeFromHere(const Change& change) {
        scope::raisedDuring(isChanging_, change);
    }
    bool isChangedFromHere() const { return isChanging_; }

    State now() const { return now_; }
    void take(const State& state) { taken_ = state; }  // also one that can't run: nobody tries that again
    void show() { shown_ = taken_; }
    // A person keeps the rows for which there is no place in it.
    void refuse(const State& state) { refused_ = state.change; }

    bool isBehind() const { return taken_.change != now_.change; }
    bool isRefused() const { return isBehind() && refused_ == now_.change; }
    bool showsAnotherObject() const { return shown_.object != now_.object; }
    bool showsOtherReports() const { return shown_.reports != now_.reports; }

  private:
    State now_;
    State taken_{0, 0, 0};
    State shown_;
    unsigned refused_ = 0;
    bool isChanging_ = false;
};

}  // namespace preview
