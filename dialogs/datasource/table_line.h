// The dialog for a line that joins two tables: what it compares, and whose rows show without a match.
#pragma once

#include "database/dialect.h"
#include "dialogs/datasource/table_canvas.h"

// False: nothing changed.
bool pzvEditTableLine(HWND owner, KX_DBDIALECT dialect, const PZV_TABLEBOX& from, const PZV_TABLEBOX& to,
                      PZV_TABLELINE& line);
