#include <algorithm>

#include "surface/painting/gobs.h"

namespace surface {

namespace {

// Half of a wide pen lies outside the shape.
RECT withPen(const Canvas& canvas, RECT rect, const KXDRAW_GOB& gob) {
    const int reach = canvas.x().length(gob.pen ? gob.pen->pen.width : 1) / 2 + 2;
    InflateRect(&rect, reach, reach);
    return rect;
}

void selectLook(Canvas& canvas, KXDRAW_GOB& gob) {
    if (gob.pen) {
        canvas.usePen(*gob.pen);
    } else {
        canvas.useNoPen();
    }
    if (gob.brush) {
        canvas.useBrush(*gob.brush);
    } else {
        canvas.useNoBrush();
    }
    if (gob.background) {
        canvas.useBackground(*gob.background);
    }
}

// The screen shows corners at their own size however it is zoomed.
SIZE deviceCorners(const Canvas& canvas, const SIZE& corners) {
    return canvas.printing() ? SIZE{canvas.x().length(corners.cx), canvas.y().length(corners.cy)} : corners;
}

}  // namespace

void DrawShape(Canvas& canvas, KXDRAW_GOB& gob) {
    const RECT rect = DeviceRect(canvas, gob);
    if (!canvas.visible(withPen(canvas, rect, gob))) {
        return;
    }
    selectLook(canvas, gob);
    const auto& [left, top, right, bottom] = rect;
    const POINT start = canvas.toDevice(gob.start);
    const POINT end = canvas.toDevice(gob.end);
    const HDC dc = canvas.dc();
    switch (gob.kind) {
        case GobKind::Arc:
            Arc(dc, left, top, right, bottom, start.x, start.y, end.x, end.y);
            break;
        case GobKind::Chord:
            Chord(dc, left, top, right, bottom, start.x, start.y, end.x, end.y);
            break;
        case GobKind::Pie:
            Pie(dc, left, top, right, bottom, start.x, start.y, end.x, end.y);
            break;
        case GobKind::Ellipse:
            Ellipse(dc, left, top, right, bottom);
            break;
        case GobKind::RoundRectangle: {
            const SIZE corners = deviceCorners(canvas, gob.corners);
            RoundRect(dc, left, top, right, bottom, corners.cx, corners.cy);
            break;
        }
        default:
            Rectangle(dc, left, top, right, bottom);
            break;
    }
}

void DrawLine(Canvas& canvas, KXDRAW_GOB& gob) {
    if (!canvas.visible(withPen(canvas, DeviceRect(canvas, gob), gob))) {
        return;
    }
    selectLook(canvas, gob);
    const RECT ends = canvas.toDevice(gob.rect);
    MoveToEx(canvas.dc(), ends.left, ends.top, nullptr);
    LineTo(canvas.dc(), ends.right, ends.bottom);
}

}  // namespace surface
