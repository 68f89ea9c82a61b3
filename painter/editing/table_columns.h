// The columns of the object's table. Each change is one undo step; the layout, the expressions and the rows
// that the object keeps follow it. Columns go by their numbers, from 1.
#pragma once

#include <string>

#include "painter/object/painter.h"

// For a short text, and named after no other. Answers its number.
int pzvInsertTableColumn(PZV_PAINTER& painter, int before);
void pzvDeleteTableColumn(PZV_PAINTER& painter, int number);

// Whether a column can be called so, in the design or in its database: no other one is.
bool pzvCanNameTableColumn(const PZV_PAINTER& painter, int number, const std::string& name);
// Its control is called like it, if it was so before.
void pzvRenameTableColumn(PZV_PAINTER& painter, int number, const std::string& name);

// As the object language writes it: char(40), decimal(2), long. Kept values that the new type can't hold are
// emptied.
void pzvRetypeTableColumn(PZV_PAINTER& painter, int number, const std::string& type);
// Whatever else a column says; an empty text takes it back.
void pzvSetTableColumn(PZV_PAINTER& painter, int number, zve::PropertyId property, const std::string& value);
