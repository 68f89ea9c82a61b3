// Which column of the table a new control is to show.
#pragma once

#include <optional>

#include "painter/object/painter.h"

struct PZV_CHOSENCOLUMN {
    int number = 0;       // from 1
    int rowInDetail = 0;  // 0 where one row fills the detail
};
// Nothing when the person cancelled.
std::optional<PZV_CHOSENCOLUMN> pzvSelectColumnDialog(const PZV_PAINTER& painter, HWND owner);
