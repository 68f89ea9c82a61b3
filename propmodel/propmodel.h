// What the host's property view shows.
#pragma once

#include "painter/object/painter.h"

// Shows the properties of a control, or of all members of a selection; null shows none.
void pzvPublishSelection(PZV_PAINTER& painter, HGOB gob);
void pzvPublishBandSelection(PZV_PAINTER& painter, HSECTION band);
void pzvPublishObjectSelection(PZV_PAINTER& painter);
