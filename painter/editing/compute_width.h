// How wide a field is for what it shows, beside its neighbours.
#pragma once

#include "painter/object/painter.h"

// In pixels, on one line.
SIZE pzvSizeOfResult(const PZV_PAINTER& painter, const PZV_CONTROL& field);
// The field becomes as much wider as its result has become since then, where it lacks the room and nothing
// stands beside it.
void pzvWidenWithResult(PZV_PAINTER& painter, PZV_CONTROL& field, const SIZE& resultBefore = {});
// A new field leaves those behind it in sight, as far as that leaves it the usual width.
void pzvEndBeforeNext(const PZV_PAINTER& painter, const PZV_CONTROL& field);
