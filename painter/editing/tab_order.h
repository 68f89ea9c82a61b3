// The mode in which the person numbers columns on the surface, in the order in which the Tab key reaches
// them.
#pragma once

#include "painter/object/painter.h"

void pzvToggleTabOrder(PZV_PAINTER& painter);
// Ends the mode, if it is on.
void pzvLeaveTabOrder(PZV_PAINTER& painter);
