// The design comes back from where it ran with its rows.
#pragma once

#include "painter/object/painter.h"

// Takes over what became of the design's controls, as one undo step. False, and nothing changed, when more
// than these was changed.
bool pzvTakeReturnedControls(PZV_PAINTER& painter, const ZVE_OBJECT& object);
