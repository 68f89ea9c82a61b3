// Commands on the rows of a control that several views offer.
#pragma once

#include "control/control.h"

bool pzvIsOnPage(HWND control, long row);
// Runs the commands that lead to the first, next, prior and last page. False for any other command.
bool pzvTurnPages(HWND control, unsigned command);
