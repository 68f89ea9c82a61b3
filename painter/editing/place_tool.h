// Placing new controls: with the tool chosen on the toolbar, and columns dropped from elsewhere.
#pragma once

#include "painter/object/painter.h"

// Chooses what the next click places: one control, or nothing with the pointer.
void pzvChooseTool(PZV_PAINTER& painter, PZV_KIND tool);
// Places a control where the person drew it, from the press to the release, in layout pixels. After a mere
// click it has the size that its kind begins with.
void pzvPlaceWithTool(PZV_PAINTER& painter, const RECT& drawn);
// Takes the tool that was used last for one more click; false when there was none, or it was no click.
bool pzvRepeatTool(PZV_PAINTER& painter, const RECT& drawn);
// Places a control that shows a column of the table, numbered from 1.
void pzvPlaceColumn(PZV_PAINTER& painter, int column, POINT at);
