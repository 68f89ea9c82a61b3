// Retyping the order in which controls are visited.
#pragma once

#include "surface/context.h"

namespace surface {

void TabOrderKey(KXDRAW_CONTEXT& context, int key);
void TabOrderChar(KXDRAW_CONTEXT& context, int character);
void TabOrderClick(KXDRAW_CONTEXT& context, POINT clientPoint);
// Draws the number of every entry; during a paint, over the gobs.
void DrawTabNumbers(KXDRAW_CONTEXT& context, HDC dc);

}  // namespace surface
