// A design without a view: the one on which it was laid out has gone, its document stays. The next one takes
// it over, with all that isn't saved yet.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

class PZV_LEFTDESIGN {
  public:
    explicit PZV_LEFTDESIGN(PZV_PAINTER& painter);
    // Steps that led to it can't be taken back any more.
    void giveTo(PZV_PAINTER& painter);

  private:
    PZV_COMPILED object_;
    PZV_WHEREABOUTS whereabouts_;
    host::Connected connected_;
};
