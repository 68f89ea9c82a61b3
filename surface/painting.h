// Drawing the surface: one set of functions for the window and for printer pages.
#pragma once

#include "surface/context.h"

namespace surface {

// WM_PAINT
void DrawSurfacePaint(KXDRAW_CONTEXT& context);
// The font's screen object at the current zoom, made when missing.
HFONT ScreenFont(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font);
// Where the built-in pictures come from: what KXZVD_Init was given.
HINSTANCE SurfaceModule();

}  // namespace surface
