// Rows that stay in the database until somebody looks at them.
#pragma once

#include "engine/engine.h"
#include "win32/types.h"

namespace control {

// Only where nothing that shows or refuses a value depends on all of them: neither an order of the object's
// own nor a total or their number. How many pages they fill is asked by pages and paper, which wait for all.
bool MayWait(const ZVE_OBJECT& object);

// Soon takes the rows that wait in a file out of it: nobody else could write to it as long as somebody looks
// at the first ones.
void FreeFile(HWND control);

}  // namespace control
