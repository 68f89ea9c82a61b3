// Deleting controls with all that belongs to them.
#pragma once

#include "painter/object/painter.h"

// False, after a message, for a column that the crosstab's definition made.
bool pzvCanDeleteControl(const PZV_PAINTER& painter, HGOB gob);
// Deletes the selected controls, as one undo step. The object of a presentation that has no other stays.
void pzvDeleteSelected(PZV_PAINTER& painter);
// Deletes one control, as part of an edit. In a grid its column goes with it, and all that stands there.
void pzvDeleteControl(PZV_PAINTER& painter, PZV_CONTROLID id);
