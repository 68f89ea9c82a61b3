// The design comes back from where it ran with its rows.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

// What became of the design. The printer, the order and the filter that were chosen for the rows stay there,
// as the rows do.
PZV_COMPILED pzvReturnedDesign(const PZV_PAINTER& painter, const ZVE_OBJECT& object);

// Takes over what became of the design's controls, as one undo step. False, and nothing changed, when more
// than these was changed.
bool pzvLoadReturnedControls(PZV_PAINTER& painter, const ZVE_OBJECT& object);
