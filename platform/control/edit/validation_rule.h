// The validation rule of a column: a condition that each new value must satisfy.
#pragma once

#include "control/data/import.h"

namespace control {

// Why the rule refuses the value; empty when it doesn't, or when there is no rule. In the rule the column
// stands for the new value already.
std::string BrokenRule(const Report& report, long row, int column, const zve::Value& value,
                       const std::string& typed);
// The same for rows that came out of a file.
void FindBrokenRules(const Report& report, zve::RowRange rows, Refusals& refusals, const MayGoOn& goesOn);

}  // namespace control
