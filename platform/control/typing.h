// For whoever changes what a control shows while somebody may be typing there.
#pragma once

#include "win32/types.h"

bool zveIsTyping(HWND control);      // somebody is in the middle of a text there
bool zveHasTypedText(HWND control);  // a cell hasn't taken it yet, and may refuse it
// For whoever takes the row away: its cell gets what is typed where that can be its value, and else keeps its
// own. Nobody is told.
void zveTakeTypedText(HWND control);
// Nobody sees or changes the rows in query mode. What is asked there holds; false: that has to be mended
// first.
bool zveLeaveQueryMode(HWND control);
