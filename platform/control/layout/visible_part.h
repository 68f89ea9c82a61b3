// How much of a control's box shows anything: an empty one needs no paper.
#pragma once

#include "control/layout/placement.h"

namespace control {

RECT VisiblePart(TextBreaker& breaker, HDC dc,
                 const Placed& control);  // empty: nothing does

}  // namespace control
