// Looking for a row by a condition.
#pragma once

#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// The first row of the range for which the condition holds; 0 none, -1 no valid condition.
long FindRow(Report& report, std::string_view condition, long first, long last, const MayGoOn& goesOn);

}  // namespace control
