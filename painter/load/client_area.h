// The design view's client area: rulers, and the surface beside them.
#pragma once

#include "painter/object/painter.h"

// Fits the surface into it, beside the rulers; `sizeType` as in WM_SIZE.
void pzvResizeSurface(PZV_PAINTER& painter, int width, int height, WPARAM sizeType);
// Width of the left ruler and height of the top one; 0 without rulers.
SIZE pzvRulerSize(const PZV_PAINTER& painter);
