// Deleting controls with all that belongs to them.
#pragma once

#include "painter/object/painter.h"

// One step. The object of a presentation that has no other stays.
void pzvDeleteSelected(PZV_PAINTER& painter);
// Part of an edit. In a grid the control's column goes with it, and all that stands there.
void pzvDeleteControl(PZV_PAINTER& painter, PZV_CONTROLID id);
