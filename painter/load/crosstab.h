// The definition of the crosstab that is open.
#pragma once

#include "painter/object/painter.h"

// Its layout is made anew when the person accepts. False: nothing changed.
bool pzvCrosstabDialog(PZV_PAINTER& painter, bool hasOtherSource = false);
