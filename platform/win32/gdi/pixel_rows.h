// Shapes as rows of pixels.
#pragma once

#include <span>
#include <vector>

#include "win32/types.h"

class QPainterPath;

namespace win32 {

struct Row {
    int y = 0;
    int left = 0;
    int right = 0;
};
// From top to bottom; rows of one height from left to right, none overlapping.
using Rows = std::vector<Row>;

// One row for each line of the rectangle; `corner` is the size of the ellipse that rounds the corners.
Rows RoundedRows(const RECT& rect, SIZE corner);
// The rows of `outer` without those of `inner`, which lies inside; both have one row for each line.
Rows Ring(const Rows& outer, const Rows& inner);
// What remains inside when the outermost pixels are taken away.
Rows WithoutEdge(const Rows& rows);
// Those that `seen` has.
Rows PathRows(const QPainterPath& path, const RECT& seen);

}  // namespace win32
