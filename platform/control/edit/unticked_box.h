// What a check box says that nobody has clicked.
#pragma once

#include "control/edit/tab_order.h"
#include "control/report.h"

namespace control {

// Where a cell is empty its box shows no tick, and people take that for their answer: the value that stands
// for it. Null where they can't answer, or where nothing is an answer, too. A row that a filter hides has the
// number 0.
zve::Value ValueOfUntickedBox(Report& report, Cell cell);

}  // namespace control
