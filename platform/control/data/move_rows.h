// Rows from one place to another.
#pragma once

#include "control/data/may_go_on.h"
#include "engine/rows/rows.h"

namespace control {

// Copies or moves rows, column by column, also within one source. False, and nothing has moved: there are no
// such rows, or the work was ended.
bool MoveRows(zve::Rows& source, long first, long last, zve::Rows& target, long before, bool removes,
              const MayGoOn& goesOn);

}  // namespace control
