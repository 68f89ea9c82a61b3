// Commands on the rows of a control that several views offer.
#pragma once

#include "control/control.h"

namespace rowcommands {

constexpr unsigned kRetrieve = 1994;
constexpr unsigned kCancel = 1998;  // in its place while rows arrive

}  // namespace rowcommands

// To the first, next, prior and last page. False for any other command.
bool pzvTurnPages(HWND control, unsigned command);
