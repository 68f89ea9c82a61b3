// The validation rule of a column: a condition that each new value must satisfy.
#pragma once

#include "control/report.h"

namespace control {

// Why the rule refuses the value; empty when it doesn't, or when there is no rule. In the rule the column
// stands for the new value already.
std::string BrokenRule(const Report& report, long row, int column, const zve::Value& value,
                       const std::string& typed);

}  // namespace control
