// The buttons of an object: pressed like any other, and each with what it does to the rows.
#pragma once

#include "control/layout/placement.h"

namespace control {

class ControlWindow;

class Buttons {
  public:
    explicit Buttons(ControlWindow& control) : control_(control) {}

    void pressed(const Placed& found);  // which may be none
    void moved(POINT point);
    void released(POINT point);
    void draw(looks::Canvas& canvas, const std::vector<Placed>& placed) const;  // the one that is down

  private:
    bool isHeld(const Placed& placed) const;
    std::optional<Placed> heldAt(POINT point) const;
    void run(int action) const;

    ControlWindow& control_;
    std::string name_;  // of the pressed one; empty: none is
    long row_ = 0;
    bool isDown_ = false;  // the pointer is still over it
};

}  // namespace control
