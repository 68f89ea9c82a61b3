// Commands on the rows of a control that several views offer.
#pragma once

#include "control/control.h"

// Nobody deletes what he doesn't see. False: the current row was scrolled away, and shows again now.
bool pzvSeesCurrentRow(HWND control);
// What is chosen from the menu of a right click means the row under the pointer, whoever had the focus
// before. False: a cell has to be mended first.
bool pzvGoToClickedRow(HWND control);
// Runs the commands that lead to the first, next, prior and last page. False for any other command.
bool pzvTurnPages(HWND control, unsigned command);
