// What the codes for alignments and borders stand for in the records of gobs.
#pragma once

#include "win32/win32.h"

namespace surface {

constexpr int kRightToLeftAlignment = 4;
// Flags as DrawText takes them.
UINT AlignmentFlags(int alignment);
UINT ButtonFlags(int horizontal, int vertical);
// Unknown codes mean no border.
int ValidBorder(int border);

}  // namespace surface
