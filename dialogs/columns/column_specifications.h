// What each column of the object's table begins with, and what its new values have to meet, in one list.
#pragma once

#include "dialogs/columns/column_rows.h"
#include "painter/object/painter.h"

// The rows as the person left them. Nothing when cancelled, or where reports only look at their columns.
std::optional<std::vector<PZV_COLUMNROW>> pzvColumnSpecificationsDialog(const PZV_PAINTER& painter);
