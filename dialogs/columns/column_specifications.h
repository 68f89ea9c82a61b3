// What each column of the object's table begins with, and what its new values have to meet, in one list.
#pragma once

#include "dialogs/columns/column_rows.h"
#include "painter/object/painter.h"

// The numbers of its controls.
namespace column_specifications {
enum Id { kGrid = 111, kHelp };
}  // namespace column_specifications

// The rows as the person left them. Nothing when cancelled, or where reports only look at their columns.
std::optional<std::vector<PZV_COLUMNROW>> pzvColumnSpecificationsDialog(const PZV_PAINTER& painter);
