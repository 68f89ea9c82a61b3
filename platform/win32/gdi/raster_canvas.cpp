#include "win32/gdi/raster_canvas.h"

#include <QPainter>
#include <QPainterPath>
#include <QPainterPathStroker>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "win32/core/qt_values.h"
#include "win32/gdi/ink.h"

namespace win32 {
namespace {

// Thick pens reach out of the shape by half, an inside frame stays in.
RECT PenOuterRect(const RECT& rect, const DrawState& state) {
    const Pen& pen = state.pen;
    if (pen.style == PS_INSIDEFRAME || pen.width <= state.dot) return rect;
    return {rect.left - pen.width / 2, rect.top - pen.width / 2, rect.right + (pen.width - 1) / 2,
            rect.bottom + (pen.width - 1) / 2};
}

RECT Inset(const RECT& rect, int by) {
    return {rect.left + by, rect.top + by, rect.right - by, rect.bottom - by};
}

SIZE Grown(SIZE corner, int by) {
    if (corner.cx <= 0 || corner.cy <= 0) return {};
    return {std::max(corner.cx + by, 0), std::max(corner.cy + by, 0)};
}

RECT BoxOf(std::span<const POINT> points) {
    RECT box{points[0].x, points[0].y, points[0].x + 1, points[0].y + 1};
    for (const POINT& point : points)
        box = {std::min(box.left, point.x), std::min(box.top, point.y), std::max(box.right, point.x + 1),
               std::max(box.bottom, point.y + 1)};
    return box;
}

Rows Only(const Rows& rows, const auto& keeps) {
    Rows kept;
    for (const Row& row : rows) {
        for (int x = row.left; x < row.right; ++x) {
            if (!keeps(x, row.y)) continue;
            if (!kept.empty() && kept.back().y == row.y && kept.back().right == x)
                ++kept.back().right;
            else
                kept.push_back({row.y, x, x + 1});
        }
    }
    return kept;
}

struct Vector {
    double x;
    double y;
};
// Positive when `b` lies counter-clockwise of `a`, as seen on the screen.
double Turn(Vector a, Vector b) {
    return a.y * b.x - a.x * b.y;
}

class Sector {
  public:
    Sector(const RECT& rect, POINT start, POINT end)
        : middle_{(rect.left + rect.right) / 2.0, (rect.top + rect.bottom) / 2.0},
          radius_{(rect.right - rect.left) / 2.0, (rect.bottom - rect.top) / 2.0},
          start_{start.x + 0.5 - middle_.x, start.y + 0.5 - middle_.y},
          end_{end.x + 0.5 - middle_.x, end.y + 0.5 - middle_.y} {}

    bool hasRay(int x, int y) const {
        const Vector ray{x + 0.5 - middle_.x, y + 0.5 - middle_.y};
        const double sweep = Turn(start_, end_);
        const bool same = sweep == 0 && start_.x * end_.x + start_.y * end_.y > 0;
        if (same) return true;
        if (sweep > 0) return Turn(start_, ray) >= 0 && Turn(ray, end_) >= 0;
        return Turn(start_, ray) >= 0 || Turn(ray, end_) >= 0;
    }
    bool isBeyondChord(int x, int y) const {
        const Vector from = onEllipse(start_);
        const Vector to = onEllipse(end_);
        return Turn({to.x - from.x, to.y - from.y},
                    {x + 0.5 - middle_.x - from.x, y + 0.5 - middle_.y - from.y}) <= 0;
    }
    // Within the round end of a thick pen.
    bool isAtEnd(int x, int y, double radius) const {
        const auto isNear = [&](Vector end) {
            return std::hypot(x + 0.5 - middle_.x - end.x, y + 0.5 - middle_.y - end.y) <= radius;
        };
        return isNear(onEllipse(start_)) || isNear(onEllipse(end_));
    }
    POINT middle() const { return pixel({0, 0}); }
    POINT startPoint() const { return pixel(onEllipse(start_)); }
    POINT endPoint() const { return pixel(onEllipse(end_)); }

  private:
    Vector onEllipse(Vector ray) const {
        const double length = std::hypot(ray.x / radius_.x, ray.y / radius_.y);
        return length > 0 ? Vector{ray.x / length, ray.y / length} : Vector{radius_.x, 0};
    }
    POINT pixel(Vector at) const {
        const auto inside = [](double center, double radius, double offset) {
            return static_cast<int>(std::floor(center + std::clamp(offset, -radius, radius - 1)));
        };
        return {inside(middle_.x, radius_.x, at.x), inside(middle_.y, radius_.y, at.y)};
    }

    Vector middle_;
    Vector radius_;
    Vector start_;
    Vector end_;
};

// Two pixels in memory, and with room for what comes of their colours.
using TwoPixels = std::uint8_t __attribute__((vector_size(8)));
using TwoPixelsWide = std::uint16_t __attribute__((vector_size(16)));

void BlendTwo(std::uint32_t* pixels, const std::uint8_t* coverage, const TwoPixelsWide& ink) {
    const auto partOf = [](int covered) { return static_cast<std::uint16_t>(covered + (covered >> 7)); };
    const std::uint16_t first = partOf(coverage[0]), second = partOf(coverage[1]);
    const TwoPixelsWide part{first, first, first, first, second, second, second, second};
    TwoPixels below;
    std::memcpy(&below, pixels, sizeof below);
    const TwoPixelsWide rest = __builtin_convertvector(below, TwoPixelsWide) * (256 - part);
    below = __builtin_convertvector((ink * part + rest) >> 8, TwoPixels);
    std::memcpy(pixels, &below, sizeof below);
}

void Blend(std::uint32_t* pixels, const std::uint8_t* coverage, int count, std::uint32_t color) {
    const std::uint32_t twice[] = {color, color};
    TwoPixels narrow;
    std::memcpy(&narrow, twice, sizeof narrow);
    const TwoPixelsWide ink = __builtin_convertvector(narrow, TwoPixelsWide);
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        // Most of a text is the room between its letters.
        std::uint32_t four;
        std::memcpy(&four, coverage + i, sizeof four);
        if (four == 0) continue;
        BlendTwo(pixels + i, coverage + i, ink);
        BlendTwo(pixels + i + 2, coverage + i + 2, ink);
    }
    for (; i < count; ++i) {
        std::uint32_t pair[] = {pixels[i], 0};
        const std::uint8_t covered[] = {coverage[i], 0};
        BlendTwo(pair, covered, ink);
        pixels[i] = pair[0];
    }
}

void CopyPixels(std::uint32_t* target, const std::uint32_t* source, int count, DWORD operation) {
    switch (operation) {
        case SRCPAINT:
            for (int i = 0; i < count; ++i) target[i] |= source[i];
            return;
        case SRCAND:
            for (int i = 0; i < count; ++i) target[i] &= source[i] | 0xFF000000;
            return;
        case SRCINVERT:
            for (int i = 0; i < count; ++i) target[i] ^= source[i] & 0x00FFFFFF;
            return;
        case SRCCOPY:
            std::copy_n(source, count, target);
            return;
        default:
            for (int i = 0; i < count; ++i) target[i] = Mixed(operation >> 20, source[i], target[i]);
    }
}

}  // namespace

RasterCanvas::RasterCanvas(RasterPointer raster) : raster_(std::move(raster)), clip_(QRegion(area())) {}

QRect RasterCanvas::area() const {
    return QRect(0, 0, raster_->width(), raster_->height());
}

void RasterCanvas::setClip(const QRegion& clip) {
    clip_ = Clip(clip & area());
}

void RasterCanvas::touch(const RECT& rect, int margin) {
    RECT common;
    const RECT wide{rect.left - margin, rect.top - margin, rect.right + margin, rect.bottom + margin};
    if (IntersectRect(&common, wide, clip_.bounds))
        raster_->touch(common.left, common.top, common.right, common.bottom);
}

void RasterCanvas::rows(const Rows& rows, const Ink& ink, int operation) {
    RowWriter writer(*raster_, clip_, operation);
    for (const Row& row : rows) writer.row(row.y, row.left, row.right, ink);
}

void RasterCanvas::fill(const RECT& rect, const Brush& brush, const DrawState& state) {
    if (brush.kind == Brush::Kind::Null || IsRectEmpty(rect)) return;
    RowWriter(*raster_, clip_, state.operation).fill(rect, BrushInk(brush, state));
    touch(rect);
}

void RasterCanvas::box(const RECT& rect, SIZE corner, const DrawState& state) {
    if (IsRectEmpty(rect)) return;
    RECT shape = rect;
    if (state.pen.style == PS_NULL) {
        --shape.right;
        --shape.bottom;
    }
    RECT seen;
    if (!IntersectRect(&seen, PenOuterRect(shape, state), clip_.bounds)) return;
    if ((corner.cx <= 0 || corner.cy <= 0) && DashesOf(state.pen, state.dot).empty())
        plainRectangle(shape, state);
    else
        roundedBox(shape, corner, state);
    touch(PenOuterRect(shape, state));
}

void RasterCanvas::plainRectangle(const RECT& rect, const DrawState& state) {
    RowWriter writer(*raster_, clip_, state.operation);
    RECT inner = rect;
    if (state.pen.style != PS_NULL) {
        const int width = state.pen.width;
        const RECT outer = PenOuterRect(rect, state);
        const Ink ink{PixelOf(state.pen.color)};
        inner = Inset(outer, width);
        if (IsRectEmpty(inner)) {
            writer.fill(outer, ink);
            return;
        }
        writer.fill({outer.left, outer.top, outer.right, inner.top}, ink);
        writer.fill({outer.left, inner.top, inner.left, inner.bottom}, ink);
        writer.fill({inner.right, inner.top, outer.right, inner.bottom}, ink);
        writer.fill({outer.left, inner.bottom, outer.right, outer.bottom}, ink);
    }
    if (state.brush.kind != Brush::Kind::Null) writer.fill(inner, BrushInk(state.brush, state));
}

void RasterCanvas::roundedBox(const RECT& rect, SIZE corner, const DrawState& state) {
    const Pen& pen = state.pen;
    Rows inner = RoundedRows(rect, corner);
    if (pen.style != PS_NULL) {
        const RECT outerRect = PenOuterRect(rect, state);
        const int growth = outerRect.right - outerRect.left - (rect.right - rect.left);
        const Rows outer = RoundedRows(outerRect, Grown(corner, growth));
        inner = pen.width <= 1
                    ? WithoutEdge(outer)
                    : RoundedRows(Inset(outerRect, pen.width), Grown(corner, growth - 2 * pen.width));
        const Rows ring = Ring(outer, inner);
        outline(ring, rect, corner.cx <= 0 || corner.cy <= 0, state);
    }
    if (state.brush.kind != Brush::Kind::Null) rows(inner, BrushInk(state.brush, state), state.operation);
}

void RasterCanvas::outline(const Rows& edge, const RECT& rect, bool straight, const DrawState& state) {
    if (DashesOf(state.pen, state.dot).empty()) {
        rows(edge, Ink{PixelOf(state.pen.color)}, state.operation);
        return;
    }
    const DashInk dashes(state);
    RowWriter writer(*raster_, clip_, state.operation);
    const double x0 = (rect.left + rect.right) / 2.0;
    const double y0 = (rect.top + rect.bottom) / 2.0;
    const double radius = (rect.right - rect.left + rect.bottom - rect.top) / 4.0;
    const auto distance = [&](int x, int y) {
        if (straight) return x - rect.left + y - rect.top;
        return static_cast<int>((std::atan2(y + 0.5 - y0, x + 0.5 - x0) + std::numbers::pi) * radius);
    };
    for (const Row& row : edge)
        for (int x = row.left; x < row.right; ++x)
            if (const Ink* ink = dashes.at(distance(x, row.y))) writer.pixel(x, row.y, *ink);
}

void RasterCanvas::arc(ArcKind kind, const RECT& rect, POINT start, POINT end, const DrawState& state) {
    if (IsRectEmpty(rect)) return;
    const Pen& pen = state.pen;
    const Sector sector(rect, start, end);
    const RECT outerRect = PenOuterRect(rect, state);
    const Rows outer =
        RoundedRows(outerRect, {outerRect.right - outerRect.left, outerRect.bottom - outerRect.top});
    const RECT innerRect = Inset(outerRect, pen.width);
    const Rows inner =
        pen.width <= 1
            ? WithoutEdge(outer)
            : RoundedRows(innerRect, {innerRect.right - innerRect.left, innerRect.bottom - innerRect.top});
    const auto onRay = [&](int x, int y) { return sector.hasRay(x, y); };
    const auto beyondChord = [&](int x, int y) { return sector.isBeyondChord(x, y); };

    if (kind != ArcKind::Arc && state.brush.kind != Brush::Kind::Null) {
        const Rows inside = kind == ArcKind::Pie ? Only(inner, onRay) : Only(inner, beyondChord);
        rows(inside, BrushInk(state.brush, state), state.operation);
    }
    if (pen.style != PS_NULL) {
        const double end = kind == ArcKind::Arc && pen.width > state.dot ? pen.width / 2.0 : 0;
        const auto drawn = [&](int x, int y) { return onRay(x, y) || sector.isAtEnd(x, y, end); };
        outline(Only(Ring(outer, inner), drawn), rect, false, state);
        const POINT sides[] = {sector.startPoint(), sector.middle(), sector.endPoint()};
        if (kind == ArcKind::Pie) line(sides, state);
        const POINT chord[] = {sector.startPoint(), sector.endPoint()};
        if (kind == ArcKind::Chord) line(chord, state);
    }
    touch(outerRect);
}

void RasterCanvas::line(std::span<const POINT> points, const DrawState& state) {
    if (state.pen.style == PS_NULL || points.size() < 2) return;
    if (state.pen.width > state.dot) {
        thickLine(points, false, state);
        return;
    }
    for (std::size_t i = 0; i + 1 < points.size(); ++i) thinLine(points[i], points[i + 1], state);
    touch(BoxOf(points), state.dot - 1);
}

void RasterCanvas::thinLine(POINT from, POINT to, const DrawState& state) {
    if (from == to) return;
    RowWriter writer(*raster_, clip_, state.operation);
    const int dx = to.x - from.x;
    const int dy = to.y - from.y;
    const bool solid = DashesOf(state.pen, state.dot).empty();
    const Ink ink{PixelOf(state.pen.color)};
    if (solid && dy == 0) {
        writer.fill({std::min(from.x, to.x + 1), from.y, std::max(from.x + 1, to.x), from.y + state.dot},
                    ink);
        return;
    }
    if (solid && dx == 0) {
        writer.fill({from.x, std::min(from.y, to.y + 1), from.x + state.dot, std::max(from.y + 1, to.y)},
                    ink);
        return;
    }
    const DashInk dashes(state);
    const std::int64_t length = std::max(std::abs(dx), std::abs(dy));
    // Only the part that can be seen is walked, and it meets the pixels of the whole line.
    const bool flat = std::abs(dx) >= std::abs(dy);
    const int begin = flat ? from.x : from.y;
    const bool forward = (flat ? dx : dy) > 0;
    const int low = flat ? clip_.bounds.left : clip_.bounds.top;
    const int high = flat ? clip_.bounds.right : clip_.bounds.bottom;
    const std::int64_t first = std::max<std::int64_t>(0, forward ? low - begin : begin - high + 1);
    const std::int64_t last = std::min<std::int64_t>(length, forward ? high - begin : begin - low + 1);
    const std::int64_t across = flat ? dy : dx;
    for (std::int64_t step = first; step < last; ++step) {
        const std::int64_t twice = 2 * step * std::abs(across) + length - 1;
        const int aside = static_cast<int>(twice / (2 * length)) * (across < 0 ? -1 : 1);
        const int along = static_cast<int>(forward ? step : -step);
        const Ink* dash = dashes.at(static_cast<int>(step));
        if (!dash) continue;
        const int x = from.x + (flat ? along : aside);
        const int y = from.y + (flat ? aside : along);
        writer.fill({x, y, x + (flat ? 1 : state.dot), y + (flat ? state.dot : 1)}, *dash);
    }
}

void RasterCanvas::thickLine(std::span<const POINT> points, bool closed, const DrawState& state) {
    QPainterPath path;
    path.moveTo(points[0].x + 0.5, points[0].y + 0.5);
    for (const POINT& point : points.subspan(1)) path.lineTo(point.x + 0.5, point.y + 0.5);
    if (closed) path.closeSubpath();
    QPainterPathStroker stroker;
    stroker.setWidth(state.pen.width);
    stroker.setCapStyle(Qt::RoundCap);
    stroker.setJoinStyle(Qt::RoundJoin);
    QPainterPath outline = stroker.createStroke(path);
    outline.setFillRule(Qt::WindingFill);
    rows(PathRows(outline, clip_.bounds), Ink{PixelOf(state.pen.color)}, state.operation);
    touch(BoxOf(points), state.pen.width);
}

void RasterCanvas::inside(const QPainterPath& path, const DrawState& state) {
    if (state.brush.kind == Brush::Kind::Null) return;
    rows(PathRows(path, clip_.bounds), BrushInk(state.brush, state), state.operation);
    const QRect box = path.boundingRect().toAlignedRect();
    touch({box.x(), box.y(), box.x() + box.width(), box.y() + box.height()});
}

void RasterCanvas::polygon(std::span<const POINT> points, const DrawState& state) {
    if (points.size() < 2) return;
    QPainterPath path;
    path.moveTo(points[0].x, points[0].y);
    for (const POINT& point : points.subspan(1)) path.lineTo(point.x, point.y);
    inside(path, state);
    if (state.pen.style == PS_NULL) return;
    if (state.pen.width > state.dot) {
        thickLine(points, true, state);
        return;
    }
    std::vector<POINT> closed(points.begin(), points.end());
    closed.push_back(points[0]);
    line(closed, state);
}

void RasterCanvas::smooth(const QPainterPath& path, const QColor& color) {
    const QRect box = path.boundingRect().toAlignedRect();
    RECT seen;
    if (!IntersectRect(&seen, {box.x(), box.y(), box.x() + box.width(), box.y() + box.height()},
                       clip_.bounds))
        return;
    QImage image(reinterpret_cast<uchar*>(raster_->row(0)), raster_->width(), raster_->height(),
                 raster_->width() * 4, QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    QRegion clip;
    for (const RECT& rect : clip_.rects) clip |= ToQRect(rect);
    painter.setClipRegion(clip);
    painter.fillPath(path, color);
    touch(seen);
}

void RasterCanvas::text(POINT corner, std::string_view text, bool rightToLeft, const DrawState& state) {
    RECT visible = clip_.bounds;
    OffsetRect(&visible, -corner.x, -corner.y);
    cover(corner, state.font->picture(text, rightToLeft, visible), state);
}

void RasterCanvas::spreadLine(POINT corner, int width, std::string_view line, const DrawState& state) {
    RECT visible = clip_.bounds;
    OffsetRect(&visible, -corner.x, -corner.y);
    cover(corner, state.font->finelyOnDevice(raster_->scale())->picture(line, width, visible), state);
}

void RasterCanvas::cover(POINT corner, const TextPicture& picture, const DrawState& state) {
    const RECT cell{corner.x + picture.left, corner.y + picture.top, corner.x + picture.left + picture.width,
                    corner.y + picture.top + picture.height};
    const std::uint32_t ink = PixelOf(state.textColor);
    for (const RECT& rect : clip_.rects) {
        RECT common;
        if (!IntersectRect(&common, rect, cell)) continue;
        for (int y = common.top; y < common.bottom; ++y)
            Blend(raster_->row(y) + common.left, picture.row(y - cell.top) + common.left - cell.left,
                  common.right - common.left, ink);
    }
    touch(cell);
}

void RasterCanvas::copy(const RECT& target, const Raster& source, POINT from, DWORD operation) {
    const POINT shift{from.x - target.left, from.y - target.top};
    const RECT readable{-shift.x, -shift.y, source.width() - shift.x, source.height() - shift.y};
    // A move within one raster must not read what it has written already.
    const bool upward = &source == raster_.get() && shift.y < 0;
    const bool sameRows = &source == raster_.get() && shift.y == 0;
    std::vector<std::uint32_t> line;
    if (&source == raster_.get() && clip_.rects.size() > 1) {
        const Raster kept = source;
        copy(target, kept, from, operation);
        return;
    }
    for (const RECT& rect : clip_.rects) {
        RECT common;
        if (!IntersectRect(&common, rect, target) || !IntersectRect(&common, common, readable)) continue;
        const int width = common.right - common.left;
        for (int i = 0; i < common.bottom - common.top; ++i) {
            const int y = upward ? common.bottom - 1 - i : common.top + i;
            const std::uint32_t* pixels = source.row(y + shift.y) + common.left + shift.x;
            if (sameRows) {
                line.assign(pixels, pixels + width);
                pixels = line.data();
            }
            CopyPixels(raster_->row(y) + common.left, pixels, width, operation);
        }
    }
    touch(target);
}

void RasterCanvas::picture(const RECT& target, const RasterPointer& source) {
    RECT seen;
    if (!IntersectRect(&seen, clip_.bounds, target)) return;
    const int width = target.right - target.left;
    const int height = target.bottom - target.top;
    QImage scaled = source->view();
    if (scaled.size() != QSize(width, height))
        scaled = scaled.scaled(width, height, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    scaled = scaled.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (const RECT& rect : clip_.rects) {
        RECT common;
        if (!IntersectRect(&common, rect, target)) continue;
        for (int y = common.top; y < common.bottom; ++y) {
            const auto* line = reinterpret_cast<const QRgb*>(scaled.constScanLine(y - target.top));
            std::uint32_t* pixels = raster_->row(y);
            for (int x = common.left; x < common.right; ++x) {
                const QRgb over = line[x - target.left];
                const int rest = 255 - qAlpha(over);
                const QRgb below = pixels[x];
                const auto mix = [rest](int a, int b) { return a + (b * rest + 127) / 255; };
                pixels[x] = qRgba(mix(qRed(over), qRed(below)), mix(qGreen(over), qGreen(below)),
                                  mix(qBlue(over), qBlue(below)), mix(qAlpha(over), qAlpha(below)));
            }
        }
    }
    touch(target);
}

}  // namespace win32
