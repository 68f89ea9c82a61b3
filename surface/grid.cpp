// The grid: how wide it is, whether it shows, and where places snap to it.
#include <algorithm>

#include "surface/attributes.h"
#include "surface/geometry.h"

namespace surface {
namespace {

// Per band, so that controls of one band line up with its top.
int SnappedY(const KXDRAW_CONTEXT& context, int y) {
    const int step = context.grid.cy;
    if (context.sections.empty()) return (y + step / 2) / step * step;
    int top = 0;
    for (const KXDRAW_SECTION* section : context.sections) {
        const int end = section->boundary + context.barHeight();
        // The band grows with the pointer while its bar is dragged, so the grid below must not move along.
        const bool follows = section == context.hotSection && context.hotSectionOrigin >= 0;
        if (end > y || follows) return (y - top) / step * step + top + (context.units == kOwnUnits ? 1 : 0);
        top = end;
    }
    return y;
}

}  // namespace

POINT Snapped(const KXDRAW_CONTEXT& context, POINT point) {
    return {point.x / context.grid.cx * context.grid.cx, SnappedY(context, point.y)};
}

}  // namespace surface

using namespace surface;

int kxDrawGetGridX(HWND window) {
    const ContextRef context(window);
    return context ? context->grid.cx : 0;
}

int kxDrawGetGridY(HWND window) {
    const ContextRef context(window);
    return context ? context->grid.cy : 0;
}

void kxDrawSetGridXY(HWND window, int x, int y) {
    if (const ContextRef context(window); context) {
        context->grid = {std::max(x, 4), std::max(y, 4)};
        InvalidateAll(*context);
    }
}

bool kxDrawGetGridShow(HWND window) {
    const ContextRef context(window);
    return context && context->gridShown;
}

void kxDrawShowGrid(HWND window, bool show) {
    if (const ContextRef context(window); context) context->gridShown = show;
}

bool kxDrawGetGridSnap(HWND window) {
    const ContextRef context(window);
    return context && context->snap;
}

void kxDrawSnapGrid(HWND window, bool snap) {
    if (const ContextRef context(window); context) context->snap = snap;
}
