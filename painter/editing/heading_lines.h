// Lines above the detail that run along all its fields, such as that below the headings.
#pragma once

#include <vector>

#include "painter/object/painter.h"

namespace refit {

class HeadingLines {
  public:
    // None in a grid, whose columns people size.
    explicit HeadingLines(const PZV_PAINTER& painter);
    // Lets them end with the last field again after fields came or went. Part of an edit.
    void follow(PZV_PAINTER& painter) const;

  private:
    std::vector<PZV_CONTROLID> lines_;
};

}  // namespace refit
