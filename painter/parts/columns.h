// A column control on the surface: a group whose parts depend on the column's edit style.
#pragma once

#include "painter/object/painter.h"

struct PZV_COLUMNGOB {
    HSECTION band = nullptr;
    HATTR font = nullptr;
    HATTR background = nullptr;
    DWORD textColor = 0;
    RECT place{};  // report units
    // In a grid or crosstab: take the place from the grid's column.
    bool followsGrid = false;
};
// Makes the control's group, or fills the one that it has anew. An unnamed control gets a name.
HGOB pzvCreateColumnGob(PZV_PAINTER& painter, PZV_CONTROL& control, const PZV_COLUMNGOB& look);
// Null without a column of that number.
const PZV_TABLECOLUMN* pzvTableColumnOf(const PZV_PAINTER& painter, const PZV_CONTROL& control);

// The field stands for the whole control wherever it is moved, measured or aligned.
HGOB pzvColumnField(const PZV_PAINTER& painter, HGOB column);
RECT pzvGetColumnGobRect(const PZV_PAINTER& painter, HGOB column);
void pzvSetColumnGobCoords(const PZV_PAINTER& painter, HGOB column, const RECT& place);

// The display texts of a code table.
std::vector<std::string> pzvSplitCodeTable(std::string_view values);
