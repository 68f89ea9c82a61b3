// What a person typed into a full "EDIT" without seeing that it had no room.
#pragma once

#include "win32/types.h"

// How many letters are missing; 0 also when he has mended the text since. The program sets it for another
// text.
constexpr UINT EM_GETLEFTOUT = 0x00DE;
constexpr UINT EM_SETLEFTOUT = 0x00DF;
