// The object that shows the rows which a design keeps: a spreadsheet of the columns that its data source
// fills.
#pragma once

#include <string>
#include <vector>

#include "newobject/newobject.h"
#include "painter/object/compiled.h"
#include "painter/object/painter.h"

struct PZV_DATAGRID {
    std::vector<ZVE_NEWCOLUMN> columns;
    std::vector<std::string> dbNames;  // of the columns: those behind a star are known by them
    ZVE_DATASOURCE source = ZVE_DATASOURCE::NONE;
    std::string retrieve, arguments;  // the SELECT or the procedure's call
    bool canRetrieve() const { return !retrieve.empty(); }
    bool operator==(const PZV_DATAGRID&) const = default;
};
PZV_DATAGRID pzvDescribeDataGrid(const PZV_PAINTER& painter);

// With the font that the device context begins with. Null when there is nothing to show.
PZV_COMPILED pzvMakeDataGrid(const PZV_DATAGRID& grid, HDC dc, const std::string& rows);

// Lets a grid that was made so have other rows. What is the same stays untouched, and so does the person's
// place.
void pzvShowDataRows(HWND grid, const PZV_DATAGRID& description, const std::string& rows);
// Kept rows show in the order in which they are kept: those that were retrieved get the design's.
void pzvSortDataGrid(HWND grid, const PZV_PAINTER& painter);
