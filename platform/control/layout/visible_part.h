// How much of a control's box shows anything: an empty one needs no paper.
#pragma once

#include "control/layout/placement.h"

namespace control {

// Also without its text: it has a frame or a colour, or is something else than a text.
bool ShowsItsPlace(const Item& item, const looks::Look& look);

RECT VisiblePart(TextBreaker& breaker, HDC dc,
                 const Placed& control);  // empty: nothing does

}  // namespace control
