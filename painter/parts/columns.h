// A column control on the surface: a group whose parts depend on the column's edit style.
#pragma once

#include "painter/object/painter.h"

// Null without a column of that number.
const PZV_TABLECOLUMN* pzvTableColumnOf(const PZV_PAINTER& painter, const PZV_CONTROL& control);

// The field stands for the whole control wherever it is moved, measured or aligned.
HGOB pzvColumnField(const PZV_PAINTER& painter, HGOB column);

// The display texts of a code table.
std::vector<std::string> pzvSplitCodeTable(std::string_view values);
