// The units in which the object's source gives measures.
#pragma once

#include "painter/object/painter.h"

// As in kxDrawSetUnits. All measures are converted: nothing moves.
void pzvChangeUnits(PZV_PAINTER& painter, int units);
