// The units in which the object's source gives measures.
#pragma once

#include "painter/object/painter.h"

// Changes the object's units, numbered as in kxDrawSetUnits. All measures are converted: nothing moves.
void pzvChangeUnits(PZV_PAINTER& painter, int units);
// Converts the measures of an element that comes from an object with other units, or goes to one. By way of
// the surface's pixels, so that what is written says the same as what the surface tells.
void pzvConvertMeasures(const PZV_PAINTER& painter, zve::Element& element, int from, int to);
