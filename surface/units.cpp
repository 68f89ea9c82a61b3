// Report units and zoom.
#include <algorithm>

#include "surface/attributes.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/input.h"

namespace surface {
namespace {

// Windows beyond this can't be told from it, and margins still fit on top.
constexpr std::int64_t kLargestWindowCoordinate = 0x7FFFFFF5;

int Saturated(std::int64_t value, std::int64_t limit = std::numeric_limits<int>::max()) {
    return static_cast<int>(std::clamp(value, -limit, limit));
}

int WindowFrom(int value, int zoom, int scroll, int origin) {
    const std::int64_t zoomed = zoom ? std::int64_t{value} * zoom / 100 : value;
    return Saturated(zoomed - scroll + origin, kLargestWindowCoordinate);
}

// The last place that WindowFrom doesn't take beyond the value.
int LayoutFrom(int value, int zoom, int scroll, int origin) {
    const std::int64_t zoomed = std::int64_t{value} + scroll - origin;
    if (!zoom) return Saturated(zoomed);
    return Saturated(zoomed < 0 ? (zoomed * 100 - (zoom - 1)) / zoom : (zoomed * 100 + 99) / zoom);
}

}  // namespace

int UnitsToPixelsX(const KXDRAW_CONTEXT& context, int units) {
    return looks::UnitsToPixelsX(context.units, context.dpiX, units);
}

int UnitsToPixelsY(const KXDRAW_CONTEXT& context, int units) {
    return looks::UnitsToPixelsY(context.units, context.dpiY, units);
}

int PixelsToUnitsX(const KXDRAW_CONTEXT& context, int pixels) {
    return looks::PixelsToUnitsX(context.units, context.dpiX, pixels);
}

int PixelsToUnitsY(const KXDRAW_CONTEXT& context, int pixels) {
    return looks::PixelsToUnitsY(context.units, context.dpiY, pixels);
}

RECT UnitsToPixels(const KXDRAW_CONTEXT& context, int x1, int y1, int x2, int y2) {
    return {UnitsToPixelsX(context, x1), UnitsToPixelsY(context, y1), UnitsToPixelsX(context, x2),
            UnitsToPixelsY(context, y2)};
}

int WindowX(const KXDRAW_CONTEXT& context, int x) {
    return WindowFrom(x, context.zoom, context.scroll.x, context.origin.x);
}

int WindowY(const KXDRAW_CONTEXT& context, int y) {
    return WindowFrom(y, context.zoom, context.scroll.y, context.origin.y);
}

RECT ToWindow(const KXDRAW_CONTEXT& context, const RECT& layout) {
    return {WindowX(context, layout.left), WindowY(context, layout.top), WindowX(context, layout.right),
            WindowY(context, layout.bottom)};
}

POINT ToLayout(const KXDRAW_CONTEXT& context, POINT clientPoint) {
    return {LayoutFrom(clientPoint.x, context.zoom, context.scroll.x, context.origin.x),
            LayoutFrom(clientPoint.y, context.zoom, context.scroll.y, context.origin.y)};
}

RECT AreaToLayout(const KXDRAW_CONTEXT& context, const RECT& clientRect) {
    const POINT from = ToLayout(context, {clientRect.left, clientRect.top});
    const POINT to = ToLayout(context, {clientRect.right, clientRect.bottom});
    return {from.x, from.y, to.x, to.y};
}

}  // namespace surface

using namespace surface;

bool kxDrawSetUnits(HWND window, int units) {
    const ContextRef context(window);
    if (!context || units < kOwnUnits || units > kCentimetreThousandths) return false;
    context->units = units;
    return true;
}

int kxDrawGetLXtoPX(HWND window, int units) {
    const ContextRef context(window);
    return context ? UnitsToPixelsX(*context, units) : 0;
}

int kxDrawGetLYtoPY(HWND window, int units) {
    const ContextRef context(window);
    return context ? UnitsToPixelsY(*context, units) : 0;
}

int kxDrawGetPXtoLX(HWND window, int pixels) {
    const ContextRef context(window);
    return context ? PixelsToUnitsX(*context, pixels) : 0;
}

int kxDrawGetPYtoLY(HWND window, int pixels) {
    const ContextRef context(window);
    return context ? PixelsToUnitsY(*context, pixels) : 0;
}

void kxDrawWindowToPixels(HWND window, int* x, int* y) {
    if (const ContextRef context(window); context) {
        const POINT point = ToLayout(*context, {*x, *y});
        *x = point.x;
        *y = point.y;
    }
}

int kxDrawZoom(HWND window, int percent) {
    const ContextRef context(window);
    if (!context || percent < 0) return 0;
    const int zoom = percent == 100 ? 0 : percent;
    if (percent && zoom != context->zoom) {
        CancelGesture(*context);
        const int before = context->zoom ? context->zoom : 100;
        context->zoom = zoom;
        context->gobs.forEach([](KXDRAW_GOB& gob) { gob.picture.reset(); });
        DropZoomedObjects(*context);
        InvalidateAll(*context);
        const int scale = zoom ? zoom : 100;
        context->scrollRange = ScrollRangeOf(*context);
        ShowFrom(*context,
                 {MulDiv(context->scroll.x, scale, before), MulDiv(context->scroll.y, scale, before)});
    }
    return context->zoom ? context->zoom : 100;
}
