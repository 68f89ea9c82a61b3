// Marks drawn by inversion over the finished picture: selection handles and the feedback of a gesture.
// What is on the screen is remembered as it was drawn, so it can be taken away exactly even when the
// layout, the selection or the scroll position has changed since.
#pragma once

#include <vector>

#include "win32/win32.h"

namespace surface {

struct KXDRAW_CONTEXT;
struct KXDRAW_GOB;

enum class MarkShape { Handle, Box, Ellipse, RoundBox, Line, Frame, Separator };

// Client pixels.
struct Mark {
    MarkShape shape = MarkShape::Box;
    RECT rect;
    SIZE corners;
    bool operator==(const Mark&) const = default;
};
using Marks = std::vector<Mark>;

// Brings the handles on the screen in line with the selection.
void ShowHandles(KXDRAW_CONTEXT& context);
// Cheaper than ShowHandles while a large selection is gathered.
void ShowMemberHandles(KXDRAW_CONTEXT& context, const KXDRAW_GOB& member);

// Replaces the gesture's feedback; no marks: takes it away.
void ShowGesture(KXDRAW_CONTEXT& context, Marks marks);
// The outline of the selection, moved by the accepted deltas.
void ShowDragOutline(KXDRAW_CONTEXT& context);

// Before a paint: what has gone stale on the screen is added to the area to repaint.
void InvalidateStaleMarks(KXDRAW_CONTEXT& context);
// During a paint: draws the marks that belong on the finished picture.
void DrawMarks(const KXDRAW_CONTEXT& context, HDC dc);

// Takes all marks off the screen for as long as it lives: around a scroll of the window's pixels.
class MarksLifted {
  public:
    explicit MarksLifted(KXDRAW_CONTEXT& context);
    ~MarksLifted();
    MarksLifted(const MarksLifted&) = delete;
    MarksLifted& operator=(const MarksLifted&) = delete;

  private:
    KXDRAW_CONTEXT& context_;
    Marks gesture_;
};

}  // namespace surface
