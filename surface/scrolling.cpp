// Scroll bars, scrolling at the edge during a gesture, and a new size of the window.
#include <algorithm>
#include <utility>

#include "surface/geometry.h"
#include "surface/input.h"
#include "win32/owned.h"

namespace surface {
namespace {

// One direction of scrolling in pixels. The steps are positive, and AmountOf gives them their
// sign.
struct ScrollAxis {
    int position;
    int range;
    int line;
    int pageUp;
    int pageDown;
};

// The scroll bars count in percent.
int AmountOf(const ScrollAxis& axis, WPARAM request) {
    int amount = 0;
    switch (LOWORD(request)) {
        case SB_LINEUP:
            amount = -axis.line;
            break;
        case SB_LINEDOWN:
            amount = axis.line;
            break;
        case SB_PAGEUP:
            amount = -axis.pageUp;
            break;
        case SB_PAGEDOWN:
            amount = axis.pageDown;
            break;
        case SB_THUMBTRACK:
            // The thumb position comes in the high word, in percent. With a range of 2000 a thumb
            // at 25 means 500, so from position 300 the amount is 200. The product is formed in 64
            // bits because it could overflow an int for a long layout.
            amount = static_cast<int>(std::int64_t{axis.range} * HIWORD(request) / 100) - axis.position;
            break;
        case SB_TOP:
            amount = -axis.position;
            break;
        case SB_BOTTOM:
            amount = axis.range - axis.position;
            break;
        default:
            break;
    }
    // The result never leads below 0. The upper bound is at least 0, so a position beyond a
    // shrunken range is not pulled back by an unrelated request: at 500 with a range of 300, a
    // line down gives 0 rather than -200.
    return std::clamp(amount, -axis.position, std::max(0, axis.range - axis.position));
}

void ReportPosition(KXDRAW_CONTEXT& context, int bar) {
    const bool across = bar == SB_HORZ;
    const int position = across ? context.scroll.x : context.scroll.y;
    const int range = across ? context.scrollRange.cx : context.scrollRange.cy;
    // A range of 0 would divide by zero, so the thumb is left alone then, but the owner is still
    // told. Position 500 in a range of 2000 puts the thumb at 25.
    if (range)
        SetScrollPos(context.window, bar, static_cast<int>(std::int64_t{position} * 100 / range), true);
    NotifyOwner(context, across ? KXDN_HSCROLL : KXDN_VSCROLL);
}

bool HasLayerGobs(const KXDRAW_CONTEXT& context) {
    return context.gobsOnLayer[static_cast<int>(Layer::Background)] ||
           context.gobsOnLayer[static_cast<int>(Layer::Foreground)];
}

void InvalidateBars(const KXDRAW_CONTEXT& context) {
    for (const KXDRAW_SECTION* section : context.sections) {
        RECT bar = SectionBarRect(context, *section);
        InflateRect(&bar, 0, 2);
        InvalidateRect(context.window, &bar, false);
    }
}

// Bars span the window, so only what lies between them moves.
void ScrollBetweenBars(const KXDRAW_CONTEXT& context, int dx) {
    // Runs down the window: each strip reaches from the bar above to the bar below, overlapping
    // both by one row. The strip is also the clip, so nothing spills onto a bar.
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        const RECT bar = SectionBarRect(context, *section);
        const RECT band{0, top, context.client.cx, bar.top + 1};
        ScrollWindow(context.window, dx, 0, &band, &band);
        top = bar.bottom - 1;
    }
    const RECT rest{0, top, context.client.cx, context.client.cy};
    if (!IsRectEmpty(rest)) ScrollWindow(context.window, dx, 0, &rest, &rest);
}

void DrawSurfaceScrollContents(KXDRAW_CONTEXT& context, int dx, int dy) {
    // Bars matter only when moving sideways. A vertical scroll takes them along with everything
    // else.
    const bool barsStay = dx && !context.sections.empty() && !context.label;
    {
        // The marks must be off the screen while pixels move, or their copies would stay behind.
        // They return at the end of this block, placed by the new scroll position.
        const MarksLifted lifted(context);
        // Gobs on the background or foreground layer are not bound to a band and may cross a bar,
        // so the whole window moves then. The bars moved with it are repainted below.
        if (barsStay && !HasLayerGobs(context))
            ScrollBetweenBars(context, dx);
        else
            ScrollWindow(context.window, dx, dy, nullptr, nullptr);
    }
    if (barsStay && (HasLayerGobs(context) || context.tabState)) InvalidateBars(context);
    UpdateWindow(context.window);
}

bool ScrollTo(KXDRAW_CONTEXT& context, POINT position) {
    if (position == context.scroll) return false;
    // What waits for a repaint must be painted before its pixels move.
    UpdateWindow(context.window);
    // The new position is stored before the pixels move, since the marks are worked out from it
    // when they return. Going from 100 to 130 moves the contents by -30, to the left.
    const POINT before = std::exchange(context.scroll, position);
    DrawSurfaceScrollContents(context, before.x - position.x, before.y - position.y);
    return true;
}

struct PointerOutside {
    POINT point;
    int x;  // -1, 0 or 1
    int y;
};

PointerOutside PointerBeyond(const KXDRAW_CONTEXT& context) {
    POINT point;
    GetCursorPos(&point);
    ScreenToClient(context.window, &point);
    // A pointer exactly at the size still counts as inside: with a width of 400, -1 gives -1, 400
    // gives 0 and 401 gives 1.
    const auto side = [](int value, int size) { return value < 0 ? -1 : value > size ? 1 : 0; };
    return {point, side(point.x, context.client.cx), side(point.y, context.client.cy)};
}

void ScrollLine(const KXDRAW_CONTEXT& context, UINT message, int side) {
    // Sent as a scroll bar would send it, so scrolling at the edge takes the same way as a click
    // on the arrow.
    if (side) SendMessage(context.window, message, side < 0 ? SB_LINEUP : SB_LINEDOWN, 0);
}

// Beyond an edge the gesture keeps to the edge, except where there is nothing left to scroll to.
int WithinReach(int pointer, int size, int position) {
    // With a size of 400, a pointer at -20 gives 0 while the position is 50, but stays -20 once
    // the position is 0. A pointer at 450 gives 400.
    return pointer < 0 && position == 0 ? pointer : std::clamp(pointer, 0, size);
}

// The layout has moved under the pointer, and what is dragged stays at the pointer.
void GestureFollows(KXDRAW_CONTEXT& context) {
    const POINT pointer = PointerBeyond(context).point;
    const POINT point{WithinReach(pointer.x, context.client.cx, context.scroll.x),
                      WithinReach(pointer.y, context.client.cy, context.scroll.y)};
    if (context.lassoTimer) {
        DrawSurfaceLassoMove(context, point);
        return;
    }
    // The pointer may be where it was last time although the layout beneath it has moved, so the
    // remembered point is dropped before the drag goes on.
    context.lastPoint.reset();
    ContinueDrag(context, point);
}

void ScrollAlong(KXDRAW_CONTEXT& context, int bar, POINT position) {
    // At the end of the range nothing moves, so nobody is told and the gesture is left alone. The
    // gesture comes last because it depends on the new position.
    if (ScrollTo(context, position)) {
        ReportPosition(context, bar);
        GestureFollows(context);
    }
}

// A single object does not scroll: with a range of 0 and a position of 0, AmountOf gives 0 for
// every request.
SIZE Reach(const KXDRAW_CONTEXT& context) {
    return context.singleObject() ? SIZE{} : context.scrollRange;
}

}  // namespace

void DrawSurfaceHScroll(KXDRAW_CONTEXT& context, WPARAM request) {
    const int page = context.client.cx;
    const ScrollAxis axis{context.scroll.x, Reach(context).cx, std::min(context.line.cx, page), page, page};
    ScrollAlong(context, SB_HORZ, {context.scroll.x + AmountOf(axis, request), context.scroll.y});
}

void DrawSurfaceVScroll(KXDRAW_CONTEXT& context, WPARAM request) {
    const int page = std::max(context.client.cy, context.line.cy);
    const ScrollAxis axis{context.scroll.y, Reach(context).cy, std::min(context.line.cy, context.client.cy),
                          page, page};
    ScrollAlong(context, SB_VERT, {context.scroll.x, context.scroll.y + AmountOf(axis, request)});
}

// Sets the position without moving pixels or invalidating anything, unlike ScrollTo. Each bar is
// reported only if its own position changed.
void ShowFrom(KXDRAW_CONTEXT& context, POINT position) {
    const SIZE range = Reach(context);
    const POINT reachable{std::clamp(position.x, 0, range.cx), std::clamp(position.y, 0, range.cy)};
    const POINT before = std::exchange(context.scroll, reachable);
    if (reachable.x != before.x) ReportPosition(context, SB_HORZ);
    if (reachable.y != before.y) ReportPosition(context, SB_VERT);
}

void DrawSurfaceScrollTimer(KXDRAW_CONTEXT& context) {
    // One reading of the pointer serves both directions, so beyond a corner the window scrolls
    // both ways.
    const PointerOutside pointer = PointerBeyond(context);
    ScrollLine(context, WM_HSCROLL, pointer.x);
    ScrollLine(context, WM_VSCROLL, pointer.y);
}

void DrawSurfaceSize(KXDRAW_CONTEXT& context, SIZE client) {
    const SIZE before = std::exchange(context.client, client);
    // Nothing erases this window, so what appears would show old pixels until it is painted.
    const win32::WindowDC dc(context.window);
    const win32::Owned brush(CreateSolidBrush(kxvmColorTranslate(context.backgroundColor)));
    // The new strip starts one pixel inside the old edge: growing from 400 to 450 fills 399 up to
    // 450. A window that shrinks fills nothing.
    if (client.cx > before.cx) FillRect(dc, {before.cx - 1, 0, client.cx, client.cy}, brush);
    if (client.cy > before.cy) FillRect(dc, {0, before.cy - 1, client.cx, client.cy}, brush);
}

}  // namespace surface
