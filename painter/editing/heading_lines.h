// Lines above the detail that run along all its fields, such as that below the headings.
#pragma once

#include <map>

#include "painter/object/painter.h"

namespace refit {

class HeadingLines {
  public:
    // None in a grid, whose columns people size.
    explicit HeadingLines(const PZV_PAINTER& painter);
    // Lets them end with the last field again after fields came or went, but no further than the paper: a
    // line behind it would need sheets of its own. Those that went on behind it follow their fields there.
    // Part of an edit.
    void follow(PZV_PAINTER& painter) const;

  private:
    std::map<PZV_CONTROLID, bool> staysOnPaper_;
};

}  // namespace refit
