#include "win32/gdi/scaled_canvas.h"

#include <algorithm>

#include "win32/core/qt_values.h"
#include "win32/gdi/ink.h"

namespace win32 {
namespace {

// Where the last pixel is only partly the device's, it belongs to the picture all the same.
int AtEdge(const PixelScale& scale, int place, int size, int deviceSize) {
    return scale.at(place) + (place >= size ? deviceSize - scale.at(size) : 0);
}

// The full width stays full, so that an ellipse is one on every device.
int CornerLength(const PixelScale& scale, int corner, int size, int deviceSize) {
    return corner >= size ? deviceSize : scale.length(corner);
}

}  // namespace

ScaledCanvas::ScaledCanvas(RasterPointer raster)
    : canvas_(raster), scale_(raster->scale()), size_(raster->size()) {
    state_.dot = scale_.dot();
}

QRect ScaledCanvas::area() const {
    return QRect(0, 0, size_.cx, size_.cy);
}

int ScaledCanvas::atX(int x) const {
    return AtEdge(scale_, x, size_.cx, canvas_.area().width());
}

int ScaledCanvas::atY(int y) const {
    return AtEdge(scale_, y, size_.cy, canvas_.area().height());
}

RECT ScaledCanvas::at(const RECT& rect) const {
    return {atX(rect.left), atY(rect.top), atX(rect.right), atY(rect.bottom)};
}

std::vector<POINT> ScaledCanvas::at(std::span<const POINT> points) const {
    std::vector<POINT> placed;
    placed.reserve(points.size());
    for (const POINT& point : points) placed.push_back(at(point));
    return placed;
}

const DrawState& ScaledCanvas::at(const DrawState& state) {
    state_.pen = state.pen;
    state_.pen.width = state.pen.width <= 1 ? state_.dot : scale_.length(state.pen.width);
    state_.operation = state.operation;
    state_.backgroundMode = state.backgroundMode;
    state_.background = state.background;
    state_.textColor = state.textColor;
    state_.brush = state.brush;
    return state_;
}

void ScaledCanvas::setClip(const QRegion& clip) {
    QRegion placed;
    const QRegion seen = clip & area();
    for (const QRect& rect : seen)
        placed |= ToQRect(at(RECT{rect.x(), rect.y(), rect.x() + rect.width(), rect.y() + rect.height()}));
    canvas_.setClip(placed);
}

void ScaledCanvas::fill(const RECT& rect, const Brush& brush, const DrawState& state) {
    canvas_.fill(at(rect), brush, at(state));
}

void ScaledCanvas::frame(const RECT& rect, const Brush& brush, const DrawState& state) {
    if (rect.right - rect.left <= 2 || rect.bottom - rect.top <= 2) {
        fill(rect, brush, state);
        return;
    }
    // What is inside begins where a fill of it would.
    RECT placed = at(RECT{rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1});
    InflateRect(&placed, state_.dot, state_.dot);
    canvas_.frame(placed, brush, at(state));
}

void ScaledCanvas::box(const RECT& rect, SIZE corner, const DrawState& state) {
    const RECT placed = at(rect);
    corner.cx = CornerLength(scale_, corner.cx, rect.right - rect.left, placed.right - placed.left);
    corner.cy = CornerLength(scale_, corner.cy, rect.bottom - rect.top, placed.bottom - placed.top);
    canvas_.box(placed, corner, at(state));
}

void ScaledCanvas::arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) {
    canvas_.arc(kind, at(rect), at(start), at(end), at(state));
}

void ScaledCanvas::line(std::span<const POINT> points, const DrawState& state) {
    const bool thin = state.pen.style != PS_NULL && state.pen.width <= 1 && DashesOf(state.pen).empty();
    const bool straight = points.size() == 2 && (points[0].x == points[1].x || points[0].y == points[1].y);
    if (thin && straight)
        straightLine(points[0], points[1], state);
    else
        canvas_.line(at(points), at(state));
}

// Covers whole pixels of the caller's in its length, whichever way it is drawn.
void ScaledCanvas::straightLine(POINT from, POINT to, const DrawState& state) {
    if (from == to) return;
    const POINT first{std::min(from.x, to.x + 1), std::min(from.y, to.y + 1)};
    const POINT end{std::max(from.x + 1, to.x), std::max(from.y + 1, to.y)};
    RECT strip = from.y == to.y ? at(RECT{first.x, from.y, end.x, from.y + 1})
                                : at(RECT{from.x, first.y, from.x + 1, end.y});
    if (from.y == to.y)
        strip.bottom = strip.top + state_.dot;
    else
        strip.right = strip.left + state_.dot;
    canvas_.fill(strip, Brush{Brush::Kind::Solid, state.pen.color, 0}, at(state));
}

void ScaledCanvas::polygon(std::span<const POINT> points, const DrawState& state) {
    canvas_.polygon(at(points), at(state));
}

void ScaledCanvas::smooth(const QPainterPath& path, const QColor& color) {
    canvas_.smooth(path, color);
}

void ScaledCanvas::text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) {
    const DrawState& placed = at(state);
    state_.font = state.font->onDevice(scale_);
    canvas_.text(at(corner), text, rightToLeft, placed);
}

void ScaledCanvas::spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) {
    const DrawState& placed = at(state);
    state_.font = state.font;
    canvas_.spreadLine(at(corner), atX(corner.x + width) - atX(corner.x), line, placed);
}

void ScaledCanvas::copy(const RECT& target, const Raster& source, POINT from, DWORD operation) {
    canvas_.copy(at(target), source, {scale_.at(from.x), scale_.at(from.y)}, operation);
}

void ScaledCanvas::picture(const RECT& target, const RasterPointer& source) {
    canvas_.picture(at(target), source);
}

std::unique_ptr<Canvas> CanvasOn(RasterPointer raster) {
    if (raster->scale() == PixelScale()) return std::make_unique<RasterCanvas>(std::move(raster));
    return std::make_unique<ScaledCanvas>(std::move(raster));
}

}  // namespace win32
