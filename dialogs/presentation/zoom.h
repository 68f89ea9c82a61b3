// The dialog that magnifies the layout.
#pragma once

#include "win32/types.h"

// Starts from the percentage that the surface shows; answers the one that it shows then.
int pzvZoomDialog(HWND owner, HWND surface);
