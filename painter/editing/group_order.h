// Groups begin wherever their values change: rows in another order split them.
#pragma once

#include "painter/object/painter.h"

// Tells the person by which columns of the groups nothing sorts the rows.
void pzvTellSplitGroups(const PZV_PAINTER& painter);
void pzvTellSplitGroups(const KX_APPRECORD* app, HWND owner, const std::string& caption,
                        const ZVE_OBJECT& object);
