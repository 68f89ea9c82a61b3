// The design view's side of the talk with its surface.
#pragma once

#include "painter/object/painter.h"

// The answer is the surface's to obey.
LRESULT pzvAnswerSurface(PZV_PAINTER& painter, WORD notification);
