// Sorting and filtering by expressions.
#pragma once

#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// Whether the object can be sorted or filtered by the text.
bool IsSort(const Report& report, std::string_view text);
bool IsFilter(const Report& report, std::string_view text);
// Sorts the rows by the keys, and then the groups by what they say themselves. False: one of them is no valid
// expression. When the work is ended, nothing has moved.
bool SortRows(Report& report, const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn);
// Shows the rows for which the condition holds; an empty one shows all. False: it isn't valid.
bool FilterRows(Report& report, std::string_view condition, const MayGoOn& goesOn);
void ArrangeRows(Report& report, const MayGoOn& goesOn);  // as its object says
void ArrangeAsArrived(zve::Rows& rows);
}  // namespace control
