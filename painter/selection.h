// Which controls are selected. The surface shows it; the painter knows it.
#pragma once

#include "painter/painter.h"

void pzvClearSelection(PZV_PAINTER& painter);
