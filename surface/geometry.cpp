#include "surface/geometry.h"

#include <algorithm>

#include "surface/gob_list.h"

namespace surface {
namespace {

void Widen(RECT& bounds, const RECT& rect) {
    bounds = {std::min({bounds.left, rect.left, rect.right}), std::min({bounds.top, rect.top, rect.bottom}),
              std::max({bounds.right, rect.left, rect.right}),
              std::max({bounds.bottom, rect.top, rect.bottom})};
}

// What already reaches beyond the edge may stay there or come back.
bool LeavesSurface(int from, int to) {
    return to < 0 && to < from;
}

// A point that belongs to a rectangle, where it lies after the rectangle was moved or stretched.
POINT Carried(POINT point, const RECT& from, const RECT& to) {
    const auto along = [](int value, int start, int end, int newStart, int newEnd) {
        const int size = end - start;
        return newStart + (size ? MulDiv(value - start, newEnd - newStart, size) : value - start);
    };
    return {along(point.x, from.left, from.right, to.left, to.right),
            along(point.y, from.top, from.bottom, to.top, to.bottom)};
}

bool SameSize(const RECT& a, const RECT& b) {
    return a.right - a.left == b.right - b.left && a.bottom - a.top == b.bottom - b.top;
}

}  // namespace

RECT Normalized(RECT rect) {
    if (rect == kEmptyBounds) return {};
    rect = OrderedRect(rect);
    if (rect.left == rect.right) {
        --rect.left;
        ++rect.right;
    }
    if (rect.top == rect.bottom) {
        --rect.top;
        ++rect.bottom;
    }
    return rect;
}

RECT GobWindowRect(const KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    if (gob.rect == kEmptyBounds) return {};
    RECT rect = Normalized(ToWindow(context, gob.rect));
    if (gob.kind == GobKind::Line && gob.pen) InflateRect(&rect, gob.pen->pen.width, gob.pen->pen.width);
    return rect;
}

void ClipRectToSection(const KXDRAW_CONTEXT& context, RECT& rect, const KXDRAW_SECTION* section) {
    if (!section || context.label) return;
    const int last = WindowY(context, section->boundary) - 1;
    rect.top = std::min(rect.top, last);
    rect.bottom = std::min(rect.bottom, last);
    if (rect.top == last && rect.bottom == last) rect.bottom = last - 1;
}

void SetGobRect(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect) {
    if (gob.picture && !SameSize(gob.rect, rect)) gob.picture.reset();
    gob.rect = rect;
    context.index.changed(gob);
}

void ResizeGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const RECT& rect) {
    InvalidateGob(context, gob);
    SetGobRect(context, gob, rect);
    GrowExtents(context, rect);
    InvalidateGob(context, gob);
}

void GrowExtentsX(KXDRAW_CONTEXT& context, int x) {
    context.extents.minX = std::min(context.extents.minX, x);
    context.extents.maxX = std::max(context.extents.maxX, x);
    context.scrollRange.cx = std::max(context.scrollRange.cx, ScrollRangeOf(context).cx);
}

void GrowExtentsY(KXDRAW_CONTEXT& context, int y) {
    context.extents.minY = std::min(context.extents.minY, y);
    context.extents.maxY = std::max(context.extents.maxY, y);
    context.scrollRange.cy = std::max(context.scrollRange.cy, ScrollRangeOf(context).cy);
}

SIZE ScrollRangeOf(const KXDRAW_CONTEXT& context) {
    const auto scaled = [&](int length) {
        const std::int64_t range = std::int64_t{length} * std::max(context.zoom, 100) / 100;
        return static_cast<int>(std::min<std::int64_t>(range, std::numeric_limits<int>::max()));
    };
    return {scaled(context.extents.width()), scaled(context.extents.height())};
}

void GrowExtents(KXDRAW_CONTEXT& context, POINT point) {
    GrowExtentsX(context, point.x);
    GrowExtentsY(context, point.y);
}

void GrowExtents(KXDRAW_CONTEXT& context, const RECT& rect) {
    GrowExtents(context, POINT{rect.left, rect.top});
    GrowExtents(context, POINT{rect.right, rect.bottom});
}

void GrowGroup(KXDRAW_CONTEXT& context, KXDRAW_GOB& group, const RECT& rect) {
    RECT bounds = group.rect;
    Widen(bounds, rect);
    SetGobRect(context, group, bounds);
}

RECT BoundsOf(const KXDRAW_GOB* first) {
    RECT bounds = kEmptyBounds;
    for (const KXDRAW_GOB* gob = first; gob; gob = gob->next)
        if (gob->rect != kEmptyBounds) Widen(bounds, gob->rect);
    return bounds;
}

void FitGroup(KXDRAW_CONTEXT& context, KXDRAW_GOB& group) {
    SetGobRect(context, group, BoundsOf(group.firstMember));
}

void InvalidateLayout(KXDRAW_CONTEXT& context, const RECT& rect) {
    if (!context.window || rect == kEmptyBounds) return;
    RECT shown = Normalized(ToWindow(context, rect));
    const int border = MulDiv(kWidestBorder, context.zoomed() ? context.zoom : 100, 100);
    const int margin = std::max({context.handleSize.cx, context.handleSize.cy, border}) + 2;
    InflateRect(&shown, margin, margin);
    if (RECT visible; IntersectRect(&visible, shown, {0, 0, context.client.cx, context.client.cy}))
        InvalidateRect(context.window, &visible, true);
}

void InvalidateGob(KXDRAW_CONTEXT& context, const KXDRAW_GOB& gob) {
    InvalidateLayout(context, gob.firstMember || gob.pen ? AreaOf(gob) : gob.rect);
}

void InvalidateAll(const KXDRAW_CONTEXT& context, bool erase) {
    if (context.window) InvalidateRect(context.window, nullptr, erase);
}

RECT MovedRect(const KXDRAW_GOB& gob, const Deltas& deltas) {
    const RECT rect = gob.kind == GobKind::Line ? gob.rect : OrderedRect(gob.rect);
    return {rect.left - deltas.left, rect.top - deltas.top, rect.right - deltas.right,
            rect.bottom - deltas.bottom};
}

Deltas StretchStep(const KXDRAW_GOB& gob, int dx, int dy) {
    const bool line = gob.kind == GobKind::Line;
    Deltas step;
    (line && gob.rect.right < gob.rect.left ? step.left : step.right) = dx;
    (line && gob.rect.bottom < gob.rect.top ? step.top : step.bottom) = dy;
    return step;
}

void MoveGob(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const Deltas& deltas) {
    const bool fixed = &gob == context.graphOnly || &gob == context.oleOnly;
    if (fixed || gob.rect == kEmptyBounds) return;
    const RECT from = MovedRect(gob, {});
    const RECT to = MovedRect(gob, deltas);
    if (LeavesSurface(from.left, to.left) || LeavesSurface(from.top, to.top) ||
        LeavesSurface(from.right, to.right) || LeavesSurface(from.bottom, to.bottom))
        return;
    gob.start = Carried(gob.start, from, to);
    gob.end = Carried(gob.end, from, to);
    SetGobRect(context, gob, to);
    GrowExtents(context, to);
    context.modified = true;
    for (KXDRAW_GOB* member = gob.firstMember; member; member = member->next)
        MoveGob(context, *member, deltas);
}

RECT SectionBarRect(const KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section) {
    const int height = context.zoom ? context.barHeight() * context.zoom / 100 : context.barHeight();
    if (section.kind == 0) {
        const int left = WindowX(context, section.boundary);
        return {left, 0, left + height, context.client.cy};
    }
    const int top = WindowY(context, section.boundary);
    return {0, top, context.client.cx, top + height};
}

int SectionTop(const KXDRAW_CONTEXT& context, const KXDRAW_SECTION& section) {
    const auto place = std::find(context.sections.begin(), context.sections.end(), &section);
    return place == context.sections.begin() ? 0 : (*(place - 1))->boundary + context.barHeight();
}

int ColumnLeft(const KXDRAW_CONTEXT& context, const KXDRAW_COLUMN& column) {
    const auto place = std::find(context.columns.begin(), context.columns.end(), &column);
    return place == context.columns.begin() ? 0 : (*(place - 1))->separator + 1;
}

int ColumnLineBottom(const KXDRAW_CONTEXT& context) {
    return context.sections.empty() ? context.client.cy : WindowY(context, context.sections.back()->boundary);
}

}  // namespace surface
