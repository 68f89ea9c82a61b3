// Rows that stay in the database until somebody looks at them.
#pragma once

#include "engine/engine.h"

namespace control {

// Only where nothing that shows or refuses a value depends on all of them: neither an order of the object's
// own nor a total or their number. How many pages they fill is asked by pages and paper, which wait for all.
bool MayWait(const ZVE_OBJECT& object);

}  // namespace control
