// The cells that the keyboard leads through.
#pragma once

#include "control/report.h"

namespace control {

struct Cell {
    long row = 0;
    int column = 0;
    auto operator<=>(const Cell&) const = default;
};

// The control that shows the cell in the rows; null when none does. Of several it is the one that can be
// entered, and comes first in the tab order.
Item* ItemOf(Report& report, Cell cell);
// The same for rows that are still to come.
const Item* ItemOf(const Report& report, int column);
// What people call the column: its heading or label in the object, else its name.
std::string LabelOf(const zve::Object& object, const std::string& column);
// Whether a person may type there, or at least go there to copy.
bool CanEnter(Report& report, Item& item, long row);
// The same in a row that a filter hides: expressions can't ask for it.
bool CanEnterHidden(const Report& report, const Item& item);

// In the order of their tab sequences, then on to the next row; nothing behind the last one. From a cell
// outside of the order, or another control, it leads to one that stands behind it, or before it.
std::optional<Cell> NextCell(Report& report, long row, const Item* from, bool forward);
// The row that has the column below that cell, or above it with a step of -1. Where several rows stand side
// by side, it isn't the next one. Beyond all rows where there is none.
long RowBelow(Report& report, Cell cell, int step);
// Whether the keyboard leads through the first one before the other.
bool IsBefore(Report& report, Cell first, Cell other);
// Whether the cell's record is a form: its fields stand below each other, and texts above or below them.
// Where all stand side by side it's a row of a table, also with headings or a note of its own.
bool IsInForm(const Report& report, const Item& cell);
// The first cell of the row that a person may enter.
std::optional<Cell> FirstCell(Report& report, long row);
int FirstColumn(const Report& report);  // where the keyboard begins

}  // namespace control
