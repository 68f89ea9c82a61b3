// Marks drawn by inversion over the finished picture: selection handles and the feedback of a gesture.
// They follow from the context's state alone. What is on the screen is remembered as it was drawn, so it
// can be taken away exactly even when the layout or the scroll position has changed since.
#pragma once

#include <vector>

#include "win32/win32.h"

namespace surface {

struct KXDRAW_CONTEXT;
struct KXDRAW_GOB;

enum class MarkShape { Handle, Box, Ellipse, RoundBox, Line, BarFrame, SeparatorLine };

// Client pixels; a line's end points.
struct Mark {
    MarkShape shape = MarkShape::Box;
    RECT rect;
    SIZE corners;
    bool operator==(const Mark&) const = default;
};
using Marks = std::vector<Mark>;

SIZE HandleSize();

// Handles of a line at its first and second end point.
struct LineHandles {
    RECT first;
    RECT second;
};
LineHandles LineHandlesOf(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& line);

// Handles of all other kinds, outside the corners.
struct CornerHandles {
    RECT topLeft;
    RECT topRight;
    RECT bottomLeft;
    RECT bottomRight;
};
CornerHandles CornerHandlesOf(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob);

// Bring what the screen shows in line with the selection, and with the gesture that is under way.
void UpdateHandles(KXDRAW_CONTEXT& context);
void UpdateGesture(KXDRAW_CONTEXT& context);
// Cheaper than UpdateHandles while a large selection is gathered.
void ShowMemberHandles(KXDRAW_CONTEXT& context, const KXDRAW_GOB& member);

// Before BeginPaint: adds what has gone stale on the screen to the area to repaint.
void InvalidateStaleMarks(KXDRAW_CONTEXT& context);
// During a paint: draws the marks on the finished picture, where they meet the area.
void DrawMarks(const KXDRAW_CONTEXT& context, HDC dc, const RECT& area);

// Takes all marks off the screen while the window's pixels are moved.
class MarksLifted {
  public:
    explicit MarksLifted(KXDRAW_CONTEXT& context);
    ~MarksLifted();
    MarksLifted(const MarksLifted&) = delete;
    MarksLifted& operator=(const MarksLifted&) = delete;

  private:
    KXDRAW_CONTEXT& context_;
};

}  // namespace surface
