// Which controls are selected, by a click, a frame drawn around them or a command. The surface shows it; the
// painter knows it; all others hear of each change by PZVE_SELECTIONCHANGED.
#pragma once

#include "painter/object/painter.h"

// Selects the gob that was clicked. Ctrl adds the gob to the selection or takes it out; null selects nothing.
void pzvSelectControl(PZV_PAINTER& painter, HGOB gob);
// The first of several leads when they are aligned.
void pzvSelectGobs(PZV_PAINTER& painter, const std::vector<HGOB>& gobs);
// Ends the surface's lasso and selects what it touches.
void pzvSelectByLasso(PZV_PAINTER& painter);
void pzvClearSelection(PZV_PAINTER& painter);
// Selects the next or previous control, round and round.
void pzvTabToControl(PZV_PAINTER& painter, bool forward);

enum class PZV_SELECT { ALL, TEXTS, COLUMNS, LEFT, RIGHT, ABOVE, BELOW };
// Selects all controls of a sort, or adds those that lie on one side of the selection. False when there is
// nothing to start from.
bool pzvSelectByCommand(PZV_PAINTER& painter, PZV_SELECT which);

// After the selected controls were moved or sized.
void pzvFitSelection(const PZV_PAINTER& painter);

// The one graph or OLE object that some presentations consist of. It is never one of several.
bool pzvIsWholeObject(const PZV_PAINTER& painter, HGOB gob);
// The controls on the surface, back to front, without those in a selection of several.
std::vector<HGOB> pzvTopLevelGobs(const PZV_PAINTER& painter);
// The selected controls; empty for none.
std::vector<PZV_CONTROL*> pzvSelectedControls(const PZV_PAINTER& painter);
