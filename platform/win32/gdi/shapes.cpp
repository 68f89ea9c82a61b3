#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "win32/gdi/device_context.h"

namespace win32 {
namespace {

double AngleOf(const QRectF& box, POINT ray) {
    const QPointF away = QPointF(ray.x, ray.y) - box.center();
    return std::atan2(-away.y() / std::max(box.height(), 1.0), away.x() / std::max(box.width(), 1.0)) * 180 /
           std::numbers::pi;
}

}  // namespace

QPainterPath ArcPath(ArcKind kind, const QRectF& box, POINT start, POINT end) {
    const double from = AngleOf(box, start);
    double sweep = AngleOf(box, end) - from;
    if (sweep <= 0) sweep += 360;
    QPainterPath path;
    if (kind == ArcKind::Pie)
        path.moveTo(box.center());
    else
        path.arcMoveTo(box, from);
    path.arcTo(box, from, sweep);
    if (kind != ArcKind::Arc) path.closeSubpath();
    return path;
}

void Canvas::frame(const RECT& rect, const Brush& brush, const DrawState& state) {
    const auto& [left, top, right, bottom] = rect;
    const int width = state.dot;
    fill({left, top, right, top + width}, brush, state);
    fill({left, bottom - width, right, bottom}, brush, state);
    fill({left, top + width, left + width, bottom - width}, brush, state);
    fill({right - width, top + width, right, bottom - width}, brush, state);
}

}  // namespace win32

using namespace win32;

namespace {

bool DrawArc(HDC dc, ArcKind kind, const RECT& box, POINT start, POINT end) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    context->canvas->arc(kind, OrderedRect(box), start, end, context->state);
    return true;
}

bool DrawBox(HDC dc, int left, int top, int right, int bottom, SIZE corner) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    context->canvas->box(OrderedRect({left, top, right, bottom}), corner, context->state);
    return true;
}

// Draws with a state of the call's own.
bool FillWith(HDC dc, const RECT& rect, const Brush& brush, int operation) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const int kept = std::exchange(context->state.operation, operation);
    context->canvas->fill(OrderedRect(rect), brush, context->state);
    context->state.operation = kept;
    return true;
}

}  // namespace

bool Rectangle(HDC dc, int left, int top, int right, int bottom) {
    return DrawBox(dc, left, top, right, bottom, {});
}
bool RoundRect(HDC dc, int left, int top, int right, int bottom, int cornerWidth, int cornerHeight) {
    return DrawBox(dc, left, top, right, bottom, {std::abs(cornerWidth), std::abs(cornerHeight)});
}
bool Ellipse(HDC dc, int left, int top, int right, int bottom) {
    return DrawBox(dc, left, top, right, bottom, {std::abs(right - left), std::abs(bottom - top)});
}

bool Arc(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd) {
    return DrawArc(dc, ArcKind::Arc, {left, top, right, bottom}, {xStart, yStart}, {xEnd, yEnd});
}
bool Chord(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd) {
    return DrawArc(dc, ArcKind::Chord, {left, top, right, bottom}, {xStart, yStart}, {xEnd, yEnd});
}
bool Pie(HDC dc, int left, int top, int right, int bottom, int xStart, int yStart, int xEnd, int yEnd) {
    return DrawArc(dc, ArcKind::Pie, {left, top, right, bottom}, {xStart, yStart}, {xEnd, yEnd});
}

bool Polygon(HDC dc, const POINT* points, int count) {
    DeviceContext* context = FindContext(dc);
    if (!context || count < 2) return false;
    context->canvas->polygon(std::span(points, static_cast<std::size_t>(count)), context->state);
    return true;
}

bool MoveToEx(HDC dc, int x, int y, POINT* previous) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    if (previous) *previous = context->state.position;
    context->state.position = {x, y};
    return true;
}

bool LineTo(HDC dc, int x, int y) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const POINT points[] = {context->state.position, {x, y}};
    context->canvas->line(points, context->state);
    context->state.position = {x, y};
    return true;
}

COLORREF SetPixel(HDC dc, int x, int y, COLORREF color) {
    const Brush dot{Brush::Kind::Solid, color, 0};
    return FillWith(dc, {x, y, x + 1, y + 1}, dot, R2_COPYPEN) ? color : 0xFFFFFFFF;
}

COLORREF GetPixel(HDC dc, int x, int y) {
    DeviceContext* context = FindContext(dc);
    const Raster* raster = context ? context->canvas->raster() : nullptr;
    if (!raster) return 0xFFFFFFFF;
    const SIZE size = raster->size();
    if (x < 0 || y < 0 || x >= size.cx || y >= size.cy) return 0xFFFFFFFF;
    const PixelScale scale = raster->scale();
    return ColorOf(raster->row(scale.at(y))[scale.at(x)]);
}

bool FillRect(HDC dc, const RECT& rect, HBRUSH brush) {
    const Brush* found = FindObject<Brush>(brush);
    return found && !IsRectEmpty(rect) && FillWith(dc, rect, *found, R2_COPYPEN);
}

bool FrameRect(HDC dc, const RECT& rect, HBRUSH brush) {
    const Brush* found = FindObject<Brush>(brush);
    if (!found || IsRectEmpty(rect)) return false;
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const int kept = std::exchange(context->state.operation, R2_COPYPEN);
    context->canvas->frame(OrderedRect(rect), *found, context->state);
    context->state.operation = kept;
    return true;
}

bool InvertRect(HDC dc, const RECT& rect) {
    return FillWith(dc, rect, Brush{}, R2_NOT);
}

bool DrawFocusRect(HDC dc, const RECT& rect) {
    DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const Brush dot{Brush::Kind::Solid, RGB(255, 255, 255), 0};
    const auto [left, top, right, bottom] = rect;
    const auto put = [&](int x, int y) {
        if (((x + y) & 1) == 0) FillWith(dc, {x, y, x + 1, y + 1}, dot, R2_XORPEN);
    };
    for (int x = left; x < right; ++x) {
        put(x, top);
        if (bottom - 1 > top) put(x, bottom - 1);
    }
    for (int y = top + 1; y < bottom - 1; ++y) {
        put(left, y);
        if (right - 1 > left) put(right - 1, y);
    }
    return true;
}

bool PatBlt(HDC dc, int x, int y, int width, int height, DWORD operation) {
    const DeviceContext* context = FindContext(dc);
    if (!context) return false;
    const RECT rect{x, y, x + width, y + height};
    switch (operation) {
        case PATCOPY:
            return FillWith(dc, rect, context->state.brush, R2_COPYPEN);
        case PATINVERT:
            return FillWith(dc, rect, context->state.brush, R2_XORPEN);
        case DSTINVERT:
            return FillWith(dc, rect, Brush{}, R2_NOT);
        default:
            return false;
    }
}
