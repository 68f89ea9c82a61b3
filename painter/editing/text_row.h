// The rows of texts that people see in a band: those whose letters stand on one line.
#pragma once

#include "painter/object/painter.h"

// Part of an edit: a new field comes to stand on the line of the texts beside it.
void pzvStandInRow(const PZV_PAINTER& painter, const PZV_CONTROL& field);
// Part of an edit: a field comes to stand in the nearest row of its band, or below it where another text has
// the place.
void pzvStandInNearestRow(const PZV_PAINTER& painter, const PZV_CONTROL& field);
