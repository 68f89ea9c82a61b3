// For whoever gives a control another design while somebody may be typing there.
#pragma once

#include "win32/types.h"

bool zveIsTyping(HWND control);      // somebody is in the middle of a text there
bool zveHasTypedText(HWND control);  // a cell hasn't taken it yet, and may refuse it
