// How letters get into a field. Input methods turn several keys into one letter, as for Chinese or Japanese.
#pragma once

#include "win32/types.h"

// Whether the field takes letters from one; fields for text do unless told otherwise.
void UseInputMethod(HWND field, bool use);
// What the decimal key of the keypad types there; 0: what the keyboard says.
void SetDecimalKey(HWND field, char sign);
// The direction of the line; without it, the field's first letter decides.
void SetReadingDirection(HWND field, bool rightToLeft);
