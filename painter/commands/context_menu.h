// Which menu the right mouse button opens on the layout: for what is selected, or for the band or the empty
// space that was clicked. What stands in the menus is in menus.cpp.
#pragma once

#include "painter/object/painter.h"

void pzvShowContextMenu(PZV_PAINTER& painter);
