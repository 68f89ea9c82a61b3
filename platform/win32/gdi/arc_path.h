#pragma once

#include <QPainterPath>

#include "win32/gdi/canvas.h"

namespace win32 {

// The part of the ellipse in `box` that lies counter-clockwise between the rays through two points, closed as
// the kind wants it.
QPainterPath ArcPath(ArcKind kind, const QRectF& box, POINT start, POINT end);

}  // namespace win32
