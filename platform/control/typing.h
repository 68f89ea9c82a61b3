// For whoever puts another control in the place of one in which somebody may be typing.
#pragma once

#include "win32/types.h"

bool zveIsTyping(HWND control);      // somebody is in the middle of a text there
bool zveHasTypedText(HWND control);  // a cell hasn't taken it yet, and may refuse it
// This control takes the former one's place: the caret stands where it stood there.
void zveKeepCaret(HWND former, HWND control);
