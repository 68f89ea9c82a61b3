// Rows from one place to another.
#pragma once

#include <optional>
#include <vector>

#include "control/data/may_go_on.h"
#include "engine/rows/rows.h"

namespace control {

// Copies or moves rows, column by column, also within one source, and tells which are new in the target.
// Nothing, and nothing has moved: there are no such rows, or the work was ended.
std::optional<std::vector<zve::RowId>> MoveRows(zve::Rows& source, long first, long last, zve::Rows& target,
                                                long before, bool removes, const MayGoOn& goesOn);

}  // namespace control
