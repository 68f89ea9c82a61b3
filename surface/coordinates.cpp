// The places of gobs, in report units.
#include <algorithm>
#include <initializer_list>

#include "surface/geometry.h"

using namespace surface;

namespace {

// No kinds: any gob will do.
bool IsOneOf(const KXDRAW_GOB& gob, std::initializer_list<GobKind> kinds) {
    return kinds.size() == 0 || std::find(kinds.begin(), kinds.end(), gob.kind) != kinds.end();
}

void Place(const GobRef& gob, std::initializer_list<GobKind> kinds, const RECT& units) {
    if (!gob || !IsOneOf(*gob.gob, kinds)) return;
    KXDRAW_CONTEXT& context = *gob.context;
    context.modified = true;
    ResizeGob(context, *gob.gob, UnitsToPixels(context, units.left, units.top, units.right, units.bottom));
}

}  // namespace

void kxDrawGetGobRect(HWND window, HGOB handle, RECT* rect) {
    *rect = {};
    const GobRef gob(window, handle);
    if (!gob) return;
    const KXDRAW_CONTEXT& context = *gob.context;
    if (gob->kind == GobKind::Line) {
        *rect = {PixelsToUnitsX(context, gob->rect.left), PixelsToUnitsY(context, gob->rect.top),
                 PixelsToUnitsX(context, gob->rect.right), PixelsToUnitsY(context, gob->rect.bottom)};
        return;
    }
    const RECT pixels = Normalized(gob->rect);
    rect->left = PixelsToUnitsX(context, pixels.left);
    rect->top = PixelsToUnitsY(context, pixels.top);
    rect->right = rect->left + PixelsToUnitsX(context, pixels.right - pixels.left);
    rect->bottom = rect->top + PixelsToUnitsY(context, pixels.bottom - pixels.top);
}

void kxDrawGetGobWindowRect(HWND window, HGOB handle, RECT* rect) {
    *rect = {};
    if (const GobRef gob(window, handle); gob)
        *rect = ToWindow(*gob.context, gob->kind == GobKind::Line ? gob->rect : Normalized(gob->rect));
}

void kxDrawGetGobRMBPos(HWND window, HGOB handle, POINT* point) {
    *point = {};
    const GobRef gob(window, handle);
    if (!gob) return;
    const RECT rect = GobWindowRect(*gob.context, *gob.gob);
    const SIZE client = gob.context->client;
    point->x = std::clamp(rect.left + (rect.right - rect.left) / 2, 0, std::max(0, client.cx - 1));
    point->y = std::clamp(rect.top + (rect.bottom - rect.top) / 2, 0, std::max(0, client.cy - 1));
    ClientToScreen(window, point);
}

void kxDrawGetGobRoundRect(HWND window, HGOB handle, int corners[4]) {
    std::fill_n(corners, 4, 0);
    if (const GobRef gob(window, handle, GobKind::RoundRectangle); gob) {
        corners[0] = PixelsToUnitsX(*gob.context, gob->corners.cx);
        corners[1] = PixelsToUnitsY(*gob.context, gob->corners.cy);
    }
}

void kxDrawSetBitmapCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Bitmap}, {x1, y1, x2, y2});
}

void kxDrawSetButtonCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {}, {x1, y1, x2, y2});
}

void kxDrawSetEllipseCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Ellipse}, {x1, y1, x2, y2});
}

void kxDrawSetGraphCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Graph}, {x1, y1, x2, y2});
}

void kxDrawSetGroupBoxCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {}, {x1, y1, x2, y2});
}

void kxDrawSetLineCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Line}, {x1, y1, x2, y2});
}

void kxDrawSetOleCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Ole}, {x1, y1, x2, y2});
}

void kxDrawSetRectCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Rectangle}, {x1, y1, x2, y2});
}

void kxDrawSetReportCoord(HWND window, HGOB gob, int x1, int y1, int x2, int y2) {
    Place({window, gob}, {GobKind::Report}, {x1, y1, x2, y2});
}

void kxDrawSetReportRect(HWND window, HGOB gob, const RECT* rect) {
    Place({window, gob}, {}, *rect);
}

void kxDrawSetTextCoord(HWND window, HGOB handle, int x1, int y1, int x2, int y2) {
    const GobRef gob(window, handle);
    if (gob) gob.context->modified = true;
    Place(gob, {GobKind::Checkbox, GobKind::RadioButton, GobKind::Text}, {x1, y1, x2, y2});
}

void kxDrawSetPieCoord(HWND window, HGOB handle, int x1, int y1, int x2, int y2, int x3, int y3, int x4,
                       int y4) {
    const GobRef gob(window, handle, GobKind::Pie);
    if (gob) {
        const RECT points = UnitsToPixels(*gob.context, x3, y3, x4, y4);
        gob->start = {points.left, points.top};
        gob->end = {points.right, points.bottom};
        GrowExtents(*gob.context, points);
        Place(gob, {}, {x1, y1, x2, y2});
    }
}

void kxDrawSetRoundRectCoord(HWND window, HGOB handle, int x1, int y1, int x2, int y2, int cornerWidth,
                             int cornerHeight) {
    const GobRef gob(window, handle, GobKind::RoundRectangle);
    if (gob) {
        gob->corners = {UnitsToPixelsX(*gob.context, cornerWidth),
                        UnitsToPixelsY(*gob.context, cornerHeight)};
        Place(gob, {}, {x1, y1, x2, y2});
    }
}

void kxDrawSetGroupCoord(HWND window, HGOB handle) {
    const GobRef group(window, handle, GobKind::Group);
    if (!group) return;
    KXDRAW_CONTEXT& context = *group.context;
    context.modified = true;
    InvalidateLayout(context, group->rect);
    FitGroup(context, *group.gob);
    if (group->rect != kEmptyBounds) GrowExtents(context, group->rect);
    InvalidateLayout(context, group->rect);
}
