#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "looks/look.h"

namespace looks {

namespace {

// Half of a wide pen lies outside the shape.
bool ShowsWithPen(const Canvas& canvas, const Look& look, RECT rect) {
    const int reach = canvas.x().length(look.pen ? look.pen->pen.width : 1) / 2 + 2;
    InflateRect(&rect, reach, reach);
    return canvas.visible(rect);
}

void SelectLook(Canvas& canvas, const Look& look) {
    if (look.pen)
        canvas.usePen(*look.pen);
    else
        canvas.useNoPen();
    if (look.brush)
        canvas.useBrush(*look.brush);
    else
        canvas.useNoBrush();
    if (look.background) canvas.useBackground(*look.background);
}

// The screen shows corners at their own size however it is zoomed.
SIZE DeviceCorners(const Canvas& canvas, const SIZE& corners) {
    return canvas.printing() ? SIZE{canvas.x().length(corners.cx), canvas.y().length(corners.cy)} : corners;
}

bool HasSteps(const Canvas& canvas, const Look& look, Shape shape) {
    const bool isRound = shape == Shape::Ellipse || shape == Shape::RoundRectangle;
    const bool isSolid = !look.pen || look.pen->pen.style == PS_SOLID;
    const bool isPlain =
        !look.brush || !look.brush->brush.hatched || look.brush->brush.hatch == kTransparentBrush;
    return isRound && isSolid && isPlain && !canvas.printing();
}

// The middle of the outline, corner by corner, each a quarter of an ellipse.
std::vector<POINTF> RoundOutline(const RECT& rect, const SIZE& corners) {
    const double left = rect.left + 0.5, top = rect.top + 0.5, right = rect.right - 0.5,
                 bottom = rect.bottom - 0.5;
    const double across = std::clamp(corners.cx / 2.0, 0.0, (right - left) / 2);
    const double down = std::clamp(corners.cy / 2.0, 0.0, (bottom - top) / 2);
    const POINTF middles[] = {{right - across, bottom - down},
                              {left + across, bottom - down},
                              {left + across, top + down},
                              {right - across, top + down}};
    const int steps = 4 + static_cast<int>(std::sqrt(std::max(across, down)) * 2);
    std::vector<POINTF> points;
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= steps; ++step) {
            const double angle = (corner + 1.0 * step / steps) * std::numbers::pi / 2;
            points.push_back(
                {middles[corner].x + across * std::cos(angle), middles[corner].y + down * std::sin(angle)});
        }
    points.push_back(points.front());
    return points;
}

void StrokeSmoothly(Canvas& canvas, const Look& look, std::span<const POINTF> points) {
    StrokeSmooth(canvas.dc(), points, std::max(canvas.x().length(look.pen->pen.width), 1),
                 kxvmColorTranslate(look.pen->pen.color));
}

void DrawSmooth(Canvas& canvas, const Look& look, const RECT& rect, const SIZE& corners) {
    if (IsRectEmpty(rect)) return;
    const std::vector<POINTF> outline = RoundOutline(rect, corners);
    if (look.brush && !look.brush->brush.hatched)
        FillSmooth(canvas.dc(), outline, kxvmColorTranslate(look.brush->brush.color));
    if (look.pen) StrokeSmoothly(canvas, look, outline);
}

}  // namespace

void DrawShape(Canvas& canvas, const Look& look, Shape shape, const RECT& rect) {
    if (!ShowsWithPen(canvas, look, rect)) return;
    if (HasSteps(canvas, look, shape)) {
        const SIZE whole{rect.right - rect.left, rect.bottom - rect.top};
        DrawSmooth(canvas, look, rect, shape == Shape::Ellipse ? whole : DeviceCorners(canvas, look.corners));
        return;
    }
    SelectLook(canvas, look);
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
            const SIZE corners = DeviceCorners(canvas, look.corners);
            RoundRect(dc, left, top, right, bottom, corners.cx, corners.cy);
            break;
        }
        case Shape::Rectangle:
            Rectangle(dc, left, top, right, bottom);
            break;
    }
}

void DrawLine(Canvas& canvas, const Look& look, const RECT& ends) {
    if (!ShowsWithPen(canvas, look, OrderedRect(ends))) return;
    const bool isSlanted = ends.left != ends.right && ends.top != ends.bottom;
    if (isSlanted && look.pen && look.pen->pen.style == PS_SOLID && !canvas.printing()) {
        const POINTF middle[] = {{ends.left + 0.5, ends.top + 0.5}, {ends.right + 0.5, ends.bottom + 0.5}};
        StrokeSmoothly(canvas, look, middle);
        return;
    }
    SelectLook(canvas, look);
    MoveToEx(canvas.dc(), ends.left, ends.top, nullptr);
    LineTo(canvas.dc(), ends.right, ends.bottom);
}

}  // namespace looks
