// Placing new controls: with the tool chosen on the toolbar, and columns dropped from elsewhere.
#pragma once

#include "painter/object/painter.h"

// The pointer ends placing. All other tools place one control each.
void pzvTakeTool(PZV_PAINTER& painter, PZV_KIND tool);
// From the press to the release, in layout pixels. A click gives the control the size that its kind begins
// with.
void pzvPlaceWithTool(PZV_PAINTER& painter, const RECT& drawn);
// After a click, one more with the tool that was used last.
void pzvPlaceAnother(PZV_PAINTER& painter, const RECT& drawn);
// "Page 1 of 9"
std::string pzvPageExpression(const std::string& page = "page()", const std::string& count = "pageCount()");
// Columns are numbered from 1.
void pzvPlaceColumn(PZV_PAINTER& painter, int column, POINT at);
