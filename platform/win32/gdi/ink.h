// Pens' dashes and brushes' hatches.
#pragma once

#include <span>

#include "win32/gdi/canvas.h"

namespace win32 {

Ink BrushInk(const Brush& brush, const DrawState& state);
// Lengths that are drawn and left out in turn; empty for a solid pen. Thick pens, wider than a dot, are
// always solid.
std::span<const int> DashesOf(const Pen& pen, int dot = 1);
// What the pen leaves at a distance from the line's start; null where it leaves nothing.
class DashInk {
  public:
    DashInk(const DrawState& state);
    const Ink* at(int distance) const;

  private:
    std::span<const int> dashes_;
    int period_ = 0;
    int dot_;
    Ink ink_;
    Ink gap_;
    bool opaque_;
};

}  // namespace win32
