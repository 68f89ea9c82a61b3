// How far the control has followed the design. Messages come through while it does, and may change that
// again.
#pragma once

#include "scope/raised.h"

namespace preview {

class FollowedDesign {
  public:
    struct State {
        unsigned object = 1, change = 1;
    };

    void changed() { ++now_.change; }
    void replaced() { ++now_.object; }  // by another object
    // What the preview changes of it shows there already.
    template <typename Change>
    void changeFromHere(const Change& change) {
        scope::raisedDuring(isChanging_, change);
    }
    bool isChangedFromHere() const { return isChanging_; }

    State now() const { return now_; }
    void take(const State& state) { taken_ = state; }  // also one that can't run: nobody tries that again
    void show() { shownObject_ = taken_.object; }

    bool isBehind() const { return taken_.change != now_.change; }
    bool showsAnotherObject() const { return shownObject_ != now_.object; }

  private:
    State now_;
    State taken_{0, 0};
    unsigned shownObject_ = 1;
    bool isChanging_ = false;
};

}  // namespace preview
