// Where the controls of a band stand in a table of a web page.
#pragma once

#include <vector>

#include "control/layout/placement.h"

namespace control {

struct HtmlCell {
    const Placed* control;  // null: nothing stands there
    long columns = 1;
    long lines = 1;
};
using HtmlLine = std::vector<HtmlCell>;

// `edges`: where the table's columns begin. A control beside several others reaches over their lines.
std::vector<HtmlLine> ArrangeInTable(std::vector<const Placed*> controls, const std::vector<int>& edges);

}  // namespace control
