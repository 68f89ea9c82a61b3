// Groups begin wherever their values change: rows in another order split them. Which do is seen in the rows
// alone: a number may sort the names that belong to it.
#pragma once

#include "painter/object/painter.h"

// Tells the person by which columns nothing sorts the rows, where that splits their groups.
void pzvTellSplitGroups(const KX_APPRECORD* app, HWND owner, const std::string& caption, HWND control);

// The names of the columns by which the rows are grouped, but don't come sorted.
std::string pzvUnsortedGroupColumns(const KX_APPRECORD* app, HWND control);
// The columns of the outer groups, as far as the rows come sorted by them. Nobody types into a crosstab: what
// splits its groups is meant so.
std::vector<int> pzvSortedGroupColumns(const KX_APPRECORD* app, HWND control);

// After he has changed the order of a design's rows or its groups: he hears of it when the preview shows
// them.
void pzvOrderChanged(const PZV_PAINTER& painter);
void pzvTellNewOrder(const PZV_PAINTER& painter, HWND preview);
