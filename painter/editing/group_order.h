// Groups begin wherever their values change: rows in another order split them.
#pragma once

#include "painter/object/painter.h"

// Tells the person by which columns of the groups nothing sorts the rows, unless those that show are in order
// all the same: a number may sort the names that belong to it.
void pzvTellSplitGroups(const PZV_PAINTER& painter);
void pzvTellSplitGroups(const KX_APPRECORD* app, HWND owner, const std::string& caption, HWND control);
