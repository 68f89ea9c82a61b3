// The columns of the object's table. Each change is one undo step; the layout, the expressions and the rows
// that the object keeps follow it. Columns go by their numbers, from 1.
#pragma once

#include <string>

#include "painter/object/painter.h"

// Inserts a column for a short text, under a name of its own, and answers its number.
int pzvInsertTableColumn(PZV_PAINTER& painter, int before);
void pzvDeleteTableColumn(PZV_PAINTER& painter, int number);

// Whether a column can be called so, in the design or in its database, as far as other columns go.
bool pzvIsOwnColumnName(const PZV_PAINTER& painter, int number, const std::string& name);
// Renames a column, and its control where that was called like it.
void pzvRenameTableColumn(PZV_PAINTER& painter, int number, const std::string& name);

// The column that brings a large object: it exists for its control alone, and goes by its name unless it has
// one that is free.
void pzvBringTableColumn(PZV_PAINTER& painter, PZV_CONTROL& largeObject, zve::Element column);

// Gives a column another type, as the object language writes it: char(40), decimal(2), long. Kept values that
// the new type can't hold are emptied; values of another kind are shown as in a new field.
void pzvRetypeTableColumn(PZV_PAINTER& painter, int number, const std::string& type);
// Whether the columns' values, such as numbers and dates, need formats of different kinds.
bool pzvHasOtherKind(const zve::Element& column, const zve::Element& other);
// Gives the column's fields the format of another field, and its edit style in place of one that depends on
// the values' type: lists, buttons and check boxes suit all values.
void pzvShowColumnLike(PZV_PAINTER& painter, int number, const ZVE_CONTROL& field);
// Sets any other property of a column; an empty text unsets it.
void pzvSetTableColumn(PZV_PAINTER& painter, int number, zve::PropertyId property, const std::string& value);
// The rule for its new values, and the expression of what people are told of one that doesn't meet it.
void pzvSetTableColumnRule(PZV_PAINTER& painter, int number, const std::string& rule,
                           const std::string& message);
