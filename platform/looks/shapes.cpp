#include <algorithm>

#include "looks/look.h"

namespace looks {

namespace {

// Half of a wide pen lies outside the shape.
bool showsWithPen(const Canvas& canvas, const Look& look, RECT rect) {
    const int reach = canvas.x().length(look.pen ? look.pen->pen.width : 1) / 2 + 2;
    InflateRect(&rect, reach, reach);
    return canvas.visible(rect);
}

void selectLook(Canvas& canvas, const Look& look) {
    if (look.pen) {
        canvas.usePen(*look.pen);
    } else {
        canvas.useNoPen();
    }
    if (look.brush) {
        canvas.useBrush(*look.brush);
    } else {
        canvas.useNoBrush();
    }
    if (look.background) {
        canvas.useBackground(*look.background);
    }
}

// The screen shows corners at their own size however it is zoomed.
SIZE deviceCorners(const Canvas& canvas, const SIZE& corners) {
    return canvas.printing() ? SIZE{canvas.x().length(corners.cx), canvas.y().length(corners.cy)} : corners;
}

}  // namespace

void DrawShape(Canvas& canvas, const Look& look, Shape shape, const RECT& rect) {
    if (!showsWithPen(canvas, look, rect)) {
        return;
    }
    selectLook(canvas, look);
    const auto& [left, top, right, bottom] = rect;
    const POINT start = canvas.toDevice(look.start);
    const POINT end = canvas.toDevice(look.end);
    const HDC dc = canvas.dc();
    switch (shape) {
        case Shape::Arc:
            Arc(dc, left, top, right, bottom, start.x, start.y, end.x, end.y);
            break;
        case Shape::Chord:
            Chord(dc, left, top, right, bottom, start.x, start.y, end.x, end.y);
            break;
        case Shape::Pie:
            Pie(dc, left, top, right, bottom, start.x, start.y, end.x, end.y);
            break;
        case Shape::Ellipse:
            Ellipse(dc, left, top, right, bottom);
            break;
        case Shape::RoundRectangle: {
            const SIZE corners = deviceCorners(canvas, look.corners);
            RoundRect(dc, left, top, right, bottom, corners.cx, corners.cy);
            break;
        }
        case Shape::Rectangle:
            Rectangle(dc, left, top, right, bottom);
            break;
    }
}

void DrawLine(Canvas& canvas, const Look& look, const RECT& ends) {
    if (!showsWithPen(canvas, look, OrderedRect(ends))) {
        return;
    }
    selectLook(canvas, look);
    MoveToEx(canvas.dc(), ends.left, ends.top, nullptr);
    LineTo(canvas.dc(), ends.right, ends.bottom);
}

}  // namespace looks
