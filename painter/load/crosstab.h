// The definition of the crosstab that is open.
#pragma once

#include "dialogs/datasource/sql_select.h"
#include "painter/object/painter.h"

// Lets the person change the definition, over another SELECT if one is given. The layout is made anew when
// the person accepts. False: nothing changed.
bool pzvCrosstabDialog(PZV_PAINTER& painter, const PZV_SQLSELECT* other = nullptr);
