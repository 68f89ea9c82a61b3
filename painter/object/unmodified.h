// Selecting and numbering also group and renumber what is on the surface; the person's design stays as it
// was.
#pragma once

#include "surface/surface.h"

class PZV_UNMODIFIED {
  public:
    explicit PZV_UNMODIFIED(HWND surface) : surface_(surface), was_(kxDrawIsModified(surface)) {}
    ~PZV_UNMODIFIED() {
        if (!was_) kxDrawClearModified(surface_);
    }
    PZV_UNMODIFIED(const PZV_UNMODIFIED&) = delete;
    PZV_UNMODIFIED& operator=(const PZV_UNMODIFIED&) = delete;

  private:
    HWND surface_;
    bool was_;
};
