// The table gets other columns, and all that refers to them follows: controls, expressions by name and by
// number, lists, and the rows that the object keeps. Nothing that the person wrote is dropped without a word:
// what is no longer valid is kept as a comment.
#pragma once

#include "engine/access/rewrite.h"
#include "painter/editing/edit.h"

struct PZV_PLACEDCOLUMN {
    int former;  // the number that it had, from 1; 0 for a new one
    zve::Element element;
};
std::vector<PZV_PLACEDCOLUMN> pzvTableColumns(const PZV_PAINTER& painter);  // as they are

// The text that goes by the field's name, as new objects call their headings; null without one.
const PZV_CONTROL* pzvTextNamedAfter(const PZV_PAINTER& painter, const PZV_CONTROL& field);

// Further changes that belong to the step.
struct PZV_WITHCOLUMNS {
    std::function<void(zve::Element& table)> table{};  // before expressions are checked: they know arguments
    std::function<void()> controls{};                  // once all that was there has followed
};
// Gives the table these columns, as one undo step. The person is told afterwards what is no longer valid.
void pzvSetTableColumns(PZV_PAINTER& painter, PZV_STEP step, std::vector<PZV_PLACEDCOLUMN> columns,
                        const PZV_WITHCOLUMNS& with = {});

// Lets expressions follow the names of other things, which `change` gives or takes away.
void pzvChangeNames(PZV_PAINTER& painter, PZV_STEP step, const zve::ColumnChanges& changes,
                    const std::function<void()>& change);

// Tells the person that an expression isn't valid any more. To be called within an edit.
void pzvTellInvalid(PZV_PAINTER& painter, const std::string& expression, const zve::Use& use);
