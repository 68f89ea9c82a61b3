#pragma once

#include "painter/object/painter.h"

// Runs the menu for what is selected, or for the band or the empty space that was clicked.
void pzvShowContextMenu(PZV_PAINTER& painter);
