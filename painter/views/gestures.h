// The design view's side of the talk with its surface.
#pragma once

#include "painter/object/painter.h"

// Does what a gesture on the surface means; the surface obeys the answer.
LRESULT pzvAnswerSurface(PZV_PAINTER& painter, WORD notification);
