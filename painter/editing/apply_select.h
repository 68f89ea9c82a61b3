// An object's SELECT, or its procedure's call, is replaced, and its layout fitted to what the new one brings.
#pragma once

#include <string>

#include "dialogs/datasource/described_columns.h"
#include "painter/object/painter.h"

// Columns that it still brings keep all that a person made of them, new ones come beside the others, and
// those that are gone go with their controls: see pzvSetTableColumns. One undo step. `arguments` and
// `question` as for pzvSetSource. False, after a message over the owner, when the database refuses it;
// nothing changed then. The program must be connected. Not for crosstabs: their definition says which columns
// they have.
bool pzvApplySelect(PZV_PAINTER& painter, HWND owner, const std::string& select, const std::string& arguments,
                    const std::string& question = {});
// Tells the person over the owner whether the database and the object would take it.
void pzvVerifySelect(const PZV_PAINTER& painter, HWND owner, const std::string& select,
                     const std::string& arguments);
// Why the object can't take the columns of a SELECT; empty when it can.
std::string pzvColumnsFault(const PZV_PAINTER& painter, const std::vector<KX_DBCOLUMN>& columns);
// Replaces only the text, for a SELECT that brings the same columns.
void pzvSetSelect(PZV_PAINTER& painter, const std::string& select, const std::string& arguments,
                  const std::string& question = {});

// The same for columns that a person describes: none of them is asked of a database.
PZV_RESULTSET pzvResultSetIn(const zve::Object& object);
void pzvApplyResultSet(PZV_PAINTER& painter, HWND owner, const PZV_RESULTSET& resultSet);
