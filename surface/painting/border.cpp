#include "surface/painting/border.h"

#include <algorithm>
#include <cmath>

namespace surface {

namespace {

int frameSize() {
    return std::min(GetSystemMetrics(SM_CXFRAME), GetSystemMetrics(SM_CYFRAME));
}

// ---- Rings: pixels between two rectangles whose right and bottom lie inside ----

void fillExcept(Canvas& canvas, const RECT& strip, const RECT& exclusion, COLORREF color) {
    RECT covered;
    if (!IntersectRect(&covered, strip, exclusion)) {
        canvas.fill(strip, color);
        return;
    }
    canvas.fill({strip.left, strip.top, strip.right, covered.top}, color);
    canvas.fill({strip.left, covered.bottom, strip.right, strip.bottom}, color);
    canvas.fill({strip.left, covered.top, covered.left, covered.bottom}, color);
    canvas.fill({covered.right, covered.top, strip.right, covered.bottom}, color);
}

void fillFrame(Canvas& canvas, const RECT& outer, const RECT& inner, const RECT& exclusion, COLORREF color) {
    const RECT strips[] = {
        {outer.left, outer.top, outer.right + 1, inner.top + 1},
        {outer.left, inner.bottom, outer.right + 1, outer.bottom + 1},
        {outer.left, inner.top + 1, inner.left + 1, inner.bottom},
        {inner.right, inner.top + 1, outer.right + 1, inner.bottom},
    };
    for (const RECT& strip : strips) {
        fillExcept(canvas, strip, exclusion, color);
    }
}

// System colours of a bevel's two lit sides, each from the outermost ring to the innermost.
struct Bevel {
    int topLeftOuter;
    int topLeftInner;
    int bottomRightOuter;
    int bottomRightInner;
};
constexpr Bevel kLoweredBevel{COLOR_BTNSHADOW, COLOR_3DDKSHADOW, COLOR_BTNHIGHLIGHT, COLOR_3DLIGHT};
constexpr Bevel kRaisedBevel{COLOR_3DLIGHT, COLOR_BTNHIGHLIGHT, COLOR_3DDKSHADOW, COLOR_BTNSHADOW};
constexpr Bevel kButtonBevel{COLOR_BTNHIGHLIGHT, COLOR_3DLIGHT, COLOR_3DDKSHADOW, COLOR_BTNSHADOW};
// A group box shows a line cut into the surface, or standing on it.
constexpr Bevel kEtchedBevel{COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT, COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW};
constexpr Bevel kEmbossedBevel{COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT};

int gradientStep(int from, int to, int ring, int rings) {
    if (rings == 1) {
        return (from + to) / 2;
    }
    const int remainder = (to - from) % (rings - 1);
    const int spread = std::min(ring, std::abs(remainder)) * (remainder < 0 ? -1 : 1);
    return from + (to - from) / (rings - 1) * ring + spread;
}

COLORREF gradientColor(int outerColor, int innerColor, int ring, int rings) {
    const COLORREF outer = GetSysColor(outerColor);
    const COLORREF inner = GetSysColor(innerColor);
    return RGB(gradientStep(GetRValue(outer), GetRValue(inner), ring, rings),
               gradientStep(GetGValue(outer), GetGValue(inner), ring, rings),
               gradientStep(GetBValue(outer), GetBValue(inner), ring, rings));
}

void drawGradientFrame(Canvas& canvas, const RECT& outer, const RECT& inner, const RECT& exclusion,
                       const Bevel& bevel) {
    const int rings = inner.left - outer.left + 1;
    RECT ring = outer;
    for (int i = 0; i < rings; ++i) {
        const COLORREF topLeft = gradientColor(bevel.topLeftOuter, bevel.topLeftInner, i, rings);
        const COLORREF bottomRight = gradientColor(bevel.bottomRightOuter, bevel.bottomRightInner, i, rings);
        fillExcept(canvas, {ring.left, ring.top, ring.right, ring.top + 1}, exclusion, topLeft);
        fillExcept(canvas, {ring.left, ring.top + 1, ring.left + 1, ring.bottom}, exclusion, topLeft);
        fillExcept(canvas, {ring.left, ring.bottom, ring.right + 1, ring.bottom + 1}, exclusion, bottomRight);
        fillExcept(canvas, {ring.right, ring.top, ring.right + 1, ring.bottom}, exclusion, bottomRight);
        InflateRect(&ring, -1, -1);
    }
}

void drawResizeBorder(Canvas& canvas, const RECT& outer, const RECT& inner, const RECT& exclusion) {
    const int width = inner.left - outer.left + 1;
    const double scale =
        static_cast<double>(width) / std::max(GetSystemMetrics(SM_CXFRAME), GetSystemMetrics(SM_CYFRAME));
    int edge = 2;
    int line = width == 1 ? 1 : width == 2 ? 0 : 1;
    if (scale >= 1) {
        edge = static_cast<int>(2 * scale);
        line = static_cast<int>(scale);
    }
    edge = std::min(edge, width);
    const int band = width - edge - line;

    RECT from = outer;
    RECT to = outer;
    InflateRect(&to, 1 - edge, 1 - edge);
    drawGradientFrame(canvas, from, to, exclusion, kRaisedBevel);
    InflateRect(&from, -edge, -edge);
    if (band > 0) {
        to = from;
        InflateRect(&to, 1 - band, 1 - band);
        fillFrame(canvas, from, to, exclusion, GetSysColor(COLOR_ACTIVEBORDER));
        InflateRect(&from, -band, -band);
    }
    if (line >= 1 && from.left <= inner.left) {
        fillFrame(canvas, from, inner, exclusion, GetSysColor(COLOR_3DLIGHT));
    }
}

// A box that throws a shadow to the right and down.
void drawShadowBox(Canvas& canvas, const RECT& frame, const BorderMargins& margins, const RECT& exclusion) {
    fillFrame(canvas, frame, frame, exclusion, RGB(0, 0, 0));
    const int dx = margins.right - margins.left;
    const int dy = margins.bottom - margins.top;
    const COLORREF shadow = GetSysColor(COLOR_BTNSHADOW);
    canvas.fill({frame.left + dx, frame.bottom + 1, frame.right + dx + 1, frame.bottom + dy + 1}, shadow);
    canvas.fill({frame.right + 1, frame.top + dy, frame.right + dx + 1, frame.bottom + 1}, shadow);
}

// ---- The button of a drop-down list ----

struct DropDownMetrics {
    RECT button;
    int edge = 0;
    int shift = 0;  // the wide form leaves room in front of the button
};

DropDownMetrics measureDropDown(const Canvas& canvas, const RECT& rect, int border) {
    const int width = ZoomedLength(canvas, GetSystemMetrics(SM_CXVSCROLL));
    const int height = std::max(rect.bottom - rect.top, 1);
    DropDownMetrics metrics;
    metrics.button = {rect.right - width, rect.top, rect.right, rect.top + height};
    if (height > 2) {
        metrics.edge = height <= 4 ? 1 : ZoomedLength(canvas, 2);
        if (2 * metrics.edge >= height) {
            metrics.edge = (height - 1) / 2;
        }
    }
    metrics.shift = border == kWideDropDown ? (width - 2 * metrics.edge) / 2 : 0;
    return metrics;
}

void drawDropDownArrow(Canvas& canvas, const RECT& face) {
    const int width = face.right - face.left;
    const int height = face.bottom - face.top;
    const int marginX = std::max(static_cast<int>(std::lround(width * 2 / 3 / 4.0)), 1);
    const int marginY = std::max(height / 3, 1);
    if (height - 2 * marginY <= 0) {
        return;
    }
    int left = face.left + marginX;
    int right = face.right - marginX;
    for (int y = face.top + marginY; left < right; ++y) {
        canvas.fill({left++, y, right--, y + 1}, RGB(0, 0, 0));
    }
}

void drawDropDownButton(Canvas& canvas, BorderPlace& place, int border) {
    if (border == kDropDownWithoutButton) {
        return;
    }
    const DropDownMetrics metrics = measureDropDown(canvas, place.rect, border);
    const RECT& button = metrics.button;
    if (place.background && IsOpaque(*place.background)) {
        canvas.fill({button.left - metrics.shift, button.top, button.right, button.bottom},
                    kxvmColorTranslate(place.background->background.color));
    }
    canvas.fill(button, GetSysColor(COLOR_BTNFACE));
    if (metrics.edge > 0) {
        const RECT outer{button.left, button.top, button.right - 1, button.bottom - 1};
        RECT inner = outer;
        InflateRect(&inner, 1 - metrics.edge, 1 - metrics.edge);
        drawGradientFrame(canvas, outer, inner, {}, kButtonBevel);
    }
    RECT face = button;
    InflateRect(&face, -metrics.edge, -metrics.edge);
    drawDropDownArrow(canvas, face);
    place.rect.right = button.left - 1 - metrics.shift;
}

void drawSpinButtons(Canvas& canvas, BorderPlace& place) {
    RECT buttons = place.rect;
    buttons.left =
        std::max(buttons.left, buttons.right - ZoomedLength(canvas, GetSystemMetrics(SM_CXVSCROLL)));
    canvas.lend([&] { kxvmSpinDraw(buttons, canvas.dc()); });
    place.rect.right = buttons.left;
}

}  // namespace

int ZoomedLength(const Canvas& canvas, int pixels) {
    return std::max(canvas.printing() ? pixels : canvas.x().length(pixels), 1);
}

BorderMargins MarginsOf(const Canvas& canvas, int border) {
    BorderMargins margins;
    switch (border) {
        case kShadowBox: {
            const int shadow = ZoomedLength(canvas, 4);
            margins = {1, 1, shadow, shadow};
            break;
        }
        case kBox:
        case kDropDown:
        case kWideDropDown:
        case kDropDownWithoutButton:
        case kSpinButtons:
            margins = {1, 1, 1, 1};
            break;
        case kResizeBorder: {
            const int frame = ZoomedLength(canvas, frameSize());
            margins = {frame, frame, frame, frame};
            break;
        }
        case kUnderline:
            margins = {0, 0, 0, 1};
            break;
        case kLowered:
        case kRaised:
        case kButtonEdge: {
            const int edge = ZoomedLength(canvas, 2);
            margins = {edge, edge, edge, edge};
            break;
        }
        default:
            break;
    }
    if (canvas.context().outlineMode) {
        for (int* margin : {&margins.left, &margins.top, &margins.right, &margins.bottom}) {
            *margin = std::max(*margin, 1);
        }
    }
    return margins;
}

RECT Widened(const RECT& rect, const BorderMargins& margins) {
    return {rect.left - margins.left, rect.top - margins.top, rect.right + margins.right,
            rect.bottom + margins.bottom};
}

void DrawOutlineFrame(Canvas& canvas, const BorderPlace& place) {
    if (IsRectEmpty(place.rect)) {
        return;
    }
    const RECT frame{place.rect.left - 1, place.rect.top - 1, place.rect.right, place.rect.bottom};
    fillFrame(canvas, frame, frame, place.caption, GuideColor(canvas.context()));
}

void DrawBorder(Canvas& canvas, BorderPlace& place, int border) {
    const RECT& rect = place.rect;
    if (IsRectEmpty(rect)) {
        return;
    }
    if (canvas.printing()) {
        PrintBorder(canvas, rect, border);
        return;
    }
    if (canvas.context().outlineMode) {
        DrawOutlineFrame(canvas, place);
    }
    const BorderMargins margins = MarginsOf(canvas, border);
    const RECT inner{rect.left - 1, rect.top - 1, rect.right, rect.bottom};
    const RECT outer{rect.left - margins.left, rect.top - margins.top, rect.right - 1 + margins.left,
                     rect.bottom - 1 + margins.top};
    switch (border) {
        case kShadowBox:
            drawShadowBox(canvas, inner, margins, place.caption);
            break;
        case kBox:
            fillFrame(canvas, outer, inner, place.caption, RGB(0, 0, 0));
            break;
        case kResizeBorder:
            drawResizeBorder(canvas, outer, inner, place.caption);
            break;
        case kUnderline:
            canvas.fill({rect.left, rect.bottom, rect.right, rect.bottom + 1}, RGB(0, 0, 0));
            break;
        case kLowered:
            drawGradientFrame(canvas, outer, inner, place.caption,
                              place.groupBox ? kEtchedBevel : kLoweredBevel);
            break;
        case kRaised:
            drawGradientFrame(canvas, outer, inner, place.caption,
                              place.groupBox ? kEmbossedBevel : kRaisedBevel);
            break;
        case kButtonEdge:
            drawGradientFrame(canvas, outer, inner, place.caption, kButtonBevel);
            break;
        case kDropDown:
        case kWideDropDown:
        case kDropDownWithoutButton:
            drawDropDownButton(canvas, place, border);
            break;
        case kSpinButtons:
            drawSpinButtons(canvas, place);
            break;
        default:
            break;
    }
}

}  // namespace surface
