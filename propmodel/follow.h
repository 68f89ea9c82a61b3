// Keeps the property view in step with what is selected.
#pragma once

#include "painter/object/painter.h"

// Shows the properties of what is selected: a control, several, a band, or the object.
void pzvShowSelectionProperties(PZV_PAINTER& painter);
// Shows the object as a whole.
void pzvSelectObjectProperties(PZV_PAINTER& painter);
// After a change of the data source: of the graph given that it changed, else of what a null stands for, the
// band or the object.
void pzvFollowChange(PZV_PAINTER& painter, const HGOB* changed);
