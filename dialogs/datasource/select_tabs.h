// What each tab of the dialog for a SELECT shows of it: rows of texts, of which people make a SELECT again.
#pragma once

#include "database/select.h"
#include "dialogs/form/form.h"
#include "engine/expression/request.h"

namespace select_tabs {

enum Tab { kColumns, kWhere, kGroup, kHaving, kOrder, kArguments, kSyntax, kTabCount };

using Row = forms::Grid::Cells;
using Rows = forms::Grid::Value;
int ColumnCount(Tab tab);
Rows RowsOf(const KX_CONDITIONS& conditions);
Rows RowsOf(Tab tab, const KX_SELECT& select, const PZV_ARGLIST& arguments);
void Take(Tab tab, const Rows& rows, KX_SELECT& select, PZV_ARGLIST& arguments);

// Whether a condition lacks a part that it needs.
bool IsUnfinished(const Row& row);

}  // namespace select_tabs
