// The dialog for a line that joins two tables: what it compares, and whose rows show without a match.
#pragma once

#include "database/dialect.h"
#include "dialogs/datasource/table_canvas.h"

// The numbers of its controls.
namespace table_line {
enum Id { kComparison = 110, kMatching, kAllFrom, kAllTo, kAll };
}  // namespace table_line

// False: nothing changed.
bool pzvEditTableLine(HWND owner, KX_DBDIALECT dialect, const PZV_TABLEBOX& from, const PZV_TABLEBOX& to,
                      PZV_TABLELINE& line);
