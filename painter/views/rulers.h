// What the design view's own window shows round the surface: rulers, when the person wants them. Whether they
// show inches or centimetres "looks/units.h" says.
#pragma once

#include "painter/object/painter.h"

void pzvPaintDesignView(const PZV_PAINTER& painter);

enum class PZV_RULER { TOP, LEFT };
void pzvInvalidateRulers(const PZV_PAINTER& painter, PZV_RULER ruler);

// The length of a tick in a ruler of this thickness.
int pzvRulerTickLength(int thickness, int tick, bool metric);
