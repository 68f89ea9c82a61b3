// Where the rows of the open object come from, as the person changes it.
#pragma once

#include "dialogs/datasource/modify_select.h"
#include "painter/object/painter.h"

// Lets the person change the data source. Table, layout and all that refers to columns follow. False: nothing
// changed.
bool pzvEditDataSource(PZV_PAINTER& painter);

// ---- Only hosts call these ----

// Lets the person describe anew what comes from a procedure, or from no database. As above.
bool pzvResultSetDialog(PZV_PAINTER& painter);

// What the dialog "Modify SQL Select" begins with. It changes the object, which outlives it.
PZV_SELECTCHANGE pzvSelectChangeOf(PZV_PAINTER& painter);
