// The definition of the crosstab that is open.
#pragma once

#include <span>

#include "dialogs/datasource/sql_select.h"
#include "newobject/newobject.h"
#include "painter/object/painter.h"

// Lets the person change the definition. The layout is made anew when the person accepts another one. False:
// the person accepted nothing.
bool pzvCrosstabDialog(PZV_PAINTER& painter);
// The same over another data source. `described`: its columns where the database doesn't tell them.
bool pzvCrosstabDialog(PZV_PAINTER& painter, HWND owner, const PZV_SQLSELECT& other,
                       std::span<const ZVE_NEWCOLUMN> described = {});
