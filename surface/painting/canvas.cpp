#include "surface/painting/canvas.h"

#include <algorithm>

#include "surface/geometry.h"
#include "surface/painting.h"

namespace surface {

View ViewOf(const KXDRAW_CONTEXT& context) {
    return {context.zoom, context.dpiY, context.backgroundColor, context.outlineMode};
}

Canvas::Canvas(KXDRAW_CONTEXT& context, HDC dc, Device device, AxisScale x, AxisScale y, const RECT& area)
    : looks::Canvas(ViewOf(context), dc, device, x, y, area), context_(context) {}

void Canvas::clipTo(const KXDRAW_SECTION* section) {
    RECT rect = area();
    if (section && !context_.label) {
        rect.top = std::max(rect.top, y().position(SectionTop(context_, *section)));
        rect.bottom = std::max(rect.top, std::min(rect.bottom, y().position(section->boundary)));
    }
    looks::Canvas::clipTo(rect);
}

std::unique_ptr<Canvas> ScreenCanvas(KXDRAW_CONTEXT& context, HDC dc, const RECT& area) {
    const int zoom = context.zoomed() ? context.zoom : 100;
    return std::make_unique<Canvas>(context, dc, Canvas::Device::Screen,
                                    AxisScale{zoom, 100, context.origin.x - context.scroll.x},
                                    AxisScale{zoom, 100, context.origin.y - context.scroll.y}, area);
}

HFONT ScreenFont(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font) {
    if (!font.screenObject) {
        const View view = ViewOf(context);
        font.screenObject =
            win32::Owned<HGDIOBJ>(CreateAttributeFont(font.font, view.dpiY, view.fontScale(font)));
    }
    return static_cast<HFONT>(font.screenObject.get());
}

}  // namespace surface
