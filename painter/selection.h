// Which controls are selected. The surface shows it; the painter knows it. The bands that places fall into.
#pragma once

#include "painter/painter.h"

// A click. Ctrl adds the gob to the selection or takes it out; null selects nothing.
void pzvSelectControl(PZV_PAINTER& painter, HGOB gob);
// Ends the surface's lasso and selects what it touches.
void pzvSelectByLasso(PZV_PAINTER& painter);
void pzvClearSelection(PZV_PAINTER& painter);
// To the next or previous control, round and round.
void pzvTabToControl(PZV_PAINTER& painter, bool forward);

enum class PZV_SELECT { ALL, TEXTS, COLUMNS, LEFT, RIGHT, ABOVE, BELOW };
// The last four add what lies on that side of the selection. False when there is nothing to start from.
bool pzvSelectByCommand(PZV_PAINTER& painter, PZV_SELECT which);

// The one graph or OLE object that some presentations consist of. It is never one of several.
bool pzvIsWholeObject(const PZV_PAINTER& painter, HGOB gob);
// The controls on the surface, back to front, without those in a selection of several.
std::vector<HGOB> pzvTopLevelGobs(const PZV_PAINTER& painter);
// The selected controls; empty for none.
std::vector<PZV_CONTROL*> pzvSelectedControls(const PZV_PAINTER& painter);

// The band that a height belongs to, its bar included.
HSECTION pzvSectionAtY(const PZV_PAINTER& painter, int y);
// Itself for the last one and for the layers that are no bands.
HSECTION pzvBandBelow(const PZV_PAINTER& painter, HSECTION band);
// Cuts the rectangle at the end of the gob's band. True, and nothing changed, when it lies wholly below.
bool pzvClipToBand(const PZV_PAINTER& painter, HGOB gob, RECT* rect);
