// The definition of the crosstab that is open.
#pragma once

#include "dialogs/datasource/sql_select.h"
#include "painter/object/painter.h"

// Its layout is made anew when the person accepts; with another SELECT, if there is one. False: nothing
// changed.
bool pzvCrosstabDialog(PZV_PAINTER& painter, const PZV_SQLSELECT* other = nullptr);
