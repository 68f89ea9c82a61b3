// What lies under a point of the window, and what a press there would do.
#pragma once

#include "surface/context.h"

namespace surface {

// The frontmost gob under the point; null when there is none.
KXDRAW_GOB* HitTest(KXDRAW_CONTEXT& context, POINT clientPoint);
bool GobIsHit(const KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, POINT clientPoint);
// Finds the zone, the hot band and the hot column, and shows the cursor that goes with them.
void TestCursorZone(KXDRAW_CONTEXT& context, POINT clientPoint);

}  // namespace surface
