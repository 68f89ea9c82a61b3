// Rows from one place to another.
#pragma once

#include "engine/rows/rows.h"

namespace control {

// Column by column, also into the rows themselves. False: there are no such rows.
bool MoveRows(zve::Rows& source, long first, long last, zve::Rows& target, long before, bool removes);

}  // namespace control
