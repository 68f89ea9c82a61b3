// The validation rule of a column: a condition that each new value must satisfy.
#pragma once

#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// Why the rule refuses the value; empty when it doesn't, or when there is no rule. In the rule the column
// stands for the new value already.
std::string BrokenRule(const Report& report, long row, int column, const zve::Value& value,
                       const std::string& typed);
// Of rows that nobody typed: how many hold what a rule refuses, which is the first of them, and why.
std::string BrokenRules(const Report& report, zve::RowRange rows, const MayGoOn& goesOn);

}  // namespace control
