// Where controls and bands stand on the screen, for test programs outside of this one.
#pragma once

#include "painter/object/painter.h"

enum class PZV_LAYOUTINFO { ALLCONTROLS = 1, NAMEDCONTROL, CONTROLSOFKIND, BANDS, ALL };

// The user's settings name the file, and the control or kind. 0, or what went wrong.
constexpr int PZVLI_NOTFOUND = -1;
constexpr int PZVLI_NOTWRITTEN = -3;
constexpr int PZVLI_UNKNOWNMODE = -4;
int pzvWriteLayoutInfo(const PZV_PAINTER& painter, PZV_LAYOUTINFO mode);
