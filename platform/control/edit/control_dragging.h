// People move and size single controls while the object runs, where it allows that.
#pragma once

#include <optional>

#include "control/layout/placement.h"

namespace control {

class ControlWindow;

class ControlDragging {
  public:
    explicit ControlDragging(ControlWindow& control) : control_(control) {}

    bool pressed(POINT point);  // true: it was for an edge, and for nothing else
    void moved(POINT point);
    void released();
    void cancel();                           // the control stays as it is
    void draw(looks::Canvas& canvas) const;  // where it will go

  private:
    struct Grip {
        std::size_t control = 0;  // among the object's elements
        unsigned revision = 0;    // of the object
        long row = 0;
        bool sizesX = false;  // neither: it is moved
        bool sizesY = false;
        bool isEdge = false;
        POINT from{};    // on the window
        POINT beside{};  // of the corner that follows the pointer, since that moves; in layout pixels

        bool sizes() const { return sizesX || sizesY; }
    };
    std::optional<Grip> gripAt(POINT point) const;
    std::optional<Grip> gripOn(const Placed& placed, const RECT& shown, POINT point) const;
    std::optional<std::size_t> numberOf(const Item& item) const;
    void follow();
    std::optional<Placed> findHeld() const;
    void showMark(std::optional<RECT> mark);
    void drop(const Grip& grip, POINT by) const;

    ControlWindow& control_;
    // What is held may scroll or go meanwhile, and is looked for again with each step.
    std::optional<Grip> grip_;
    POINT pointer_{};
    std::optional<RECT> mark_;  // in layout pixels of the window
    POINT by_{};                // how far it goes, in layout pixels
};

}  // namespace control
