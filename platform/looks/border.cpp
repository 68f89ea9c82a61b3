#include "looks/border.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace looks {

namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);

int FrameSize() {
    return std::min(GetSystemMetrics(SM_CXFRAME), GetSystemMetrics(SM_CYFRAME));
}

// What remains of the rectangle, in up to four parts; the others are empty.
std::array<RECT, 4> PartsOutside(const RECT& rect, const RECT& exclusion) {
    RECT covered;
    if (!IntersectRect(&covered, rect, exclusion)) return {rect};
    return {RECT{rect.left, rect.top, rect.right, covered.top},
            RECT{rect.left, covered.bottom, rect.right, rect.bottom},
            RECT{rect.left, covered.top, covered.left, covered.bottom},
            RECT{covered.right, covered.top, rect.right, covered.bottom}};
}

void FillExcept(Canvas& canvas, const RECT& strip, const RECT& exclusion, COLORREF color) {
    for (const RECT& part : PartsOutside(strip, exclusion)) canvas.fill(part, color);
}

void FrameExcept(Canvas& canvas, const RECT& ring, const RECT& exclusion, COLORREF color) {
    if (IsRectEmpty(exclusion)) {
        canvas.frameAround(ring, color);
        return;
    }
    for (const RECT& part : PartsOutside(ring, exclusion)) {
        canvas.lend([&] {
            IntersectClipRect(canvas.dc(), part.left, part.top, part.right, part.bottom);
            canvas.frameAround(ring, color);
        });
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

int GradientStep(int from, int to, int ring, int rings) {
    if (rings == 1) return (from + to) / 2;
    const int remainder = (to - from) % (rings - 1);
    const int spread = std::min(ring, std::abs(remainder)) * (remainder < 0 ? -1 : 1);
    return from + (to - from) / (rings - 1) * ring + spread;
}

COLORREF GradientColor(int outerColor, int innerColor, int ring, int rings) {
    const COLORREF outer = GetSysColor(outerColor);
    const COLORREF inner = GetSysColor(innerColor);
    return RGB(GradientStep(GetRValue(outer), GetRValue(inner), ring, rings),
               GradientStep(GetGValue(outer), GetGValue(inner), ring, rings),
               GradientStep(GetBValue(outer), GetBValue(inner), ring, rings));
}

void DrawBevel(Canvas& canvas, RECT ring, int width, const RECT& exclusion, const Bevel& bevel) {
    for (int i = 0; i < width; ++i) {
        const COLORREF topLeft = GradientColor(bevel.topLeftOuter, bevel.topLeftInner, i, width);
        const COLORREF bottomRight = GradientColor(bevel.bottomRightOuter, bevel.bottomRightInner, i, width);
        const auto& [left, top, right, bottom] = ring;
        FillExcept(canvas, {left, top, right - 1, top + 1}, exclusion, topLeft);
        FillExcept(canvas, {left, top + 1, left + 1, bottom - 1}, exclusion, topLeft);
        FillExcept(canvas, {left, bottom - 1, right, bottom}, exclusion, bottomRight);
        FillExcept(canvas, {right - 1, top, right, bottom - 1}, exclusion, bottomRight);
        ring = Grown(ring, -1);
    }
}

template <const Bevel& Sides>
void DrawEdge(Canvas& canvas, BorderPlace& place, int border) {
    const int width = MarginsOf(canvas, border).left;
    DrawBevel(canvas, Grown(place.rect, width), width, place.caption, Sides);
}
template <const Bevel& Sides, const Bevel& OfGroupBox>
void DrawEdge(Canvas& canvas, BorderPlace& place, int border) {
    place.groupBox ? DrawEdge<OfGroupBox>(canvas, place, border) : DrawEdge<Sides>(canvas, place, border);
}

// From outside in: a raised edge, a band and a line, as wide as the border's width allows.
void DrawResizeBorder(Canvas& canvas, BorderPlace& place, int border) {
    const int width = MarginsOf(canvas, border).left;
    const RECT& exclusion = place.caption;
    RECT ring = Grown(place.rect, width);
    const double scale =
        static_cast<double>(width) / std::max(GetSystemMetrics(SM_CXFRAME), GetSystemMetrics(SM_CYFRAME));
    const int edge = std::min(scale >= 1 ? static_cast<int>(2 * scale) : 2, width);
    const int line = std::min(scale >= 1 ? static_cast<int>(scale) : 1, width - edge);
    const int band = width - edge - line;
    DrawBevel(canvas, ring, edge, exclusion, kRaisedBevel);
    ring = Grown(ring, -edge);
    FillRing(canvas, ring, band, exclusion, GetSysColor(COLOR_ACTIVEBORDER));
    FillRing(canvas, Grown(ring, -band), line, exclusion, GetSysColor(COLOR_3DLIGHT));
}

// A box that throws a shadow to the right and down.
void DrawShadowBox(Canvas& canvas, BorderPlace& place, int border) {
    const BorderMargins margins = MarginsOf(canvas, border);
    const RECT frame = Grown(place.rect, margins.left);
    FillRing(canvas, frame, margins.left, place.caption, kBlack);
    const int depth = margins.right - margins.left;
    const COLORREF shadow = canvas.showsPaper() ? kBlack : GetSysColor(COLOR_BTNSHADOW);
    canvas.fill({frame.left + depth, frame.bottom, frame.right + depth, frame.bottom + depth}, shadow);
    canvas.fill({frame.right, frame.top + depth, frame.right + depth, frame.bottom}, shadow);
}

void DrawBox(Canvas& canvas, BorderPlace& place, int border) {
    const int width = MarginsOf(canvas, border).left;
    FillRing(canvas, Grown(place.rect, width), width, place.caption, kBlack);
}

void DrawUnderline(Canvas& canvas, BorderPlace& place, int border) {
    const auto& [left, top, right, bottom] = place.rect;
    canvas.fill({left, bottom, right, bottom + MarginsOf(canvas, border).bottom}, kBlack);
}

// ---- The button of a drop-down list ----

struct DropDownMetrics {
    RECT button;
    int edge = 0;
    int shift = 0;  // the wide form leaves room in front of the button
};

DropDownMetrics MeasureDropDown(const Canvas& canvas, const RECT& rect, int border) {
    const int width = DeviceLength(canvas, GetSystemMetrics(SM_CXVSCROLL));
    const int height = std::max(rect.bottom - rect.top, 1);
    DropDownMetrics metrics;
    metrics.button = {rect.right - width, rect.top, rect.right, rect.top + height};
    if (height > 2) {
        metrics.edge = height <= 4 ? 1 : DeviceLength(canvas, 2);
        if (2 * metrics.edge >= height) metrics.edge = (height - 1) / 2;
    }
    metrics.shift = border == kWideDropDown ? (width - 2 * metrics.edge) / 2 : 0;
    return metrics;
}

void DrawDropDownArrow(Canvas& canvas, const RECT& face) {
    const int width = face.right - face.left;
    const int height = face.bottom - face.top;
    const int marginX = std::max(static_cast<int>(std::lround(width * 2 / 3 / 4.0)), 1);
    const int marginY = std::max(height / 3, 1);
    if (height - 2 * marginY <= 0) return;
    int left = face.left + marginX;
    int right = face.right - marginX;
    for (int y = face.top + marginY; left < right; ++y) canvas.fill({left++, y, right--, y + 1}, kBlack);
}

void DrawDropDownButton(Canvas& canvas, BorderPlace& place, int border) {
    if (border == kDropDownWithoutButton) return;
    const DropDownMetrics metrics = MeasureDropDown(canvas, place.rect, border);
    const RECT& button = metrics.button;
    place.rect = BesideButton(canvas, place.rect, border);
    if (place.background && IsOpaque(*place.background)) {
        canvas.fill({place.rect.right, button.top, button.right, button.bottom},
                    kxvmColorTranslate(place.background->background.color));
    }
    canvas.fill(button, GetSysColor(COLOR_BTNFACE));
    if (metrics.edge > 0) DrawBevel(canvas, button, metrics.edge, {}, kButtonBevel);
    DrawDropDownArrow(canvas, Grown(button, -metrics.edge));
}

// ---- Fields of a running object ----

void DrawField(Canvas& canvas, BorderPlace& place, int border) {
    const int width = MarginsOf(canvas, border).left;
    const RECT frame = Grown(place.rect, width);
    if (place.background && IsOpaque(*place.background))
        FillRing(canvas, Grown(frame, -1), width - 1, {},
                 kxvmColorTranslate(place.background->background.color));
    canvas.usePen(GetSysColor(place.active ? COLOR_HIGHLIGHT : COLOR_BTNSHADOW));
    canvas.useNoBrush();
    const int corner = DeviceLength(canvas, 4);
    RoundRect(canvas.dc(), frame.left, frame.top, frame.right, frame.bottom, corner, corner);
}
void DrawFieldOrGroup(Canvas& canvas, BorderPlace& place, int border) {
    (place.groupBox ? DrawEdge<kEtchedBevel> : DrawField)(canvas, place, border);
}

void DrawFieldArrow(Canvas& canvas, BorderPlace& place, int border) {
    if (border == kDropDownWithoutButton) return;
    const RECT button = MeasureDropDown(canvas, place.rect, border).button;
    place.rect = BesideButton(canvas, place.rect, border);
    if (place.background && IsOpaque(*place.background))
        canvas.fill({place.rect.right, button.top, button.right, button.bottom},
                    kxvmColorTranslate(place.background->background.color));
    const int half = DeviceLength(canvas, 4);
    const int middle = (button.left + button.right) / 2;
    const int top = (button.top + button.bottom - half) / 2;
    for (int i = 0; i < half; ++i)
        canvas.fill({middle - half + i, top + i, middle + half - i, top + i + 1},
                    GetSysColor(COLOR_3DDKSHADOW));
}

void DrawSpinButtons(Canvas& canvas, BorderPlace& place, int border) {
    RECT buttons = place.rect;
    place.rect = BesideButton(canvas, place.rect, border);
    buttons.left = place.rect.right;
    canvas.lend([&] { kxvmSpinDraw(buttons, canvas.dc()); });
}

// ---- All borders ----

BorderMargins Around(int width) {
    return {width, width, width, width};
}
BorderMargins Line(const Canvas& canvas) {
    return Around(LineWidth(canvas));
}
BorderMargins LineBelow(const Canvas& canvas) {
    return {0, 0, 0, LineWidth(canvas)};
}
BorderMargins LineWithShadow(const Canvas& canvas) {
    const int width = LineWidth(canvas), shadow = DeviceLength(canvas, 4);
    return {width, width, shadow, shadow};
}
BorderMargins Edge(const Canvas& canvas) {
    return Around(DeviceLength(canvas, 2));
}
BorderMargins WindowFrame(const Canvas& canvas) {
    return Around(DeviceLength(canvas, FrameSize()));
}

struct BorderStyle {
    Border border;
    BorderMargins (*margins)(const Canvas& canvas);
    void (*draw)(Canvas& canvas, BorderPlace& place, int border);
    void (*print)(Canvas& canvas, BorderPlace& place, int border);          // null: not on paper
    void (*run)(Canvas& canvas, BorderPlace& place, int border) = nullptr;  // null: as in the design
};
constexpr BorderStyle kStyles[] = {
    {kShadowBox, LineWithShadow, DrawShadowBox, DrawShadowBox},
    {kBox, Line, DrawBox, DrawBox},
    {kResizeBorder, WindowFrame, DrawResizeBorder, PrintResizeBorder},
    {kUnderline, LineBelow, DrawUnderline, DrawUnderline},
    {kLowered, Edge, DrawEdge<kLoweredBevel, kEtchedBevel>, PrintFrame, DrawFieldOrGroup},
    {kRaised, Edge, DrawEdge<kRaisedBevel, kEmbossedBevel>, PrintFrame},
    // No object can ask for these: the program draws them around what they belong to.
    {kDropDown, Line, DrawDropDownButton, PrintDropDown, DrawFieldArrow},
    {kWideDropDown, Line, DrawDropDownButton, PrintDropDown, DrawFieldArrow},
    {kDropDownWithoutButton, Line, DrawDropDownButton, PrintDropDown},
    {kSpinButtons, Line, DrawSpinButtons, nullptr},
    {kButtonEdge, Edge, DrawEdge<kButtonBevel>, PrintButtonEdge, DrawField},
};

const BorderStyle* StyleOf(int border) {
    const auto found = std::ranges::find(kStyles, border, &BorderStyle::border);
    return found == std::end(kStyles) ? nullptr : found;
}

}  // namespace

int DeviceLength(const Canvas& canvas, int pixels) {
    return std::max(canvas.x().length(pixels), 1);
}

int LineWidth(const Canvas& canvas) {
    return canvas.printing() ? DeviceLength(canvas, 1) : 1;
}

bool IsFrame(int border) {
    return border != kNoBorder && border != kUnderline && border <= kRaised;
}

RECT BesideButton(const Canvas& canvas, RECT rect, int border) {
    if (border == kDropDown || border == kWideDropDown) {
        const DropDownMetrics metrics = MeasureDropDown(canvas, rect, border);
        rect.right = metrics.button.left - 1 - metrics.shift;
    } else if (border == kSpinButtons) {
        const int width = DeviceLength(canvas, GetSystemMetrics(SM_CXVSCROLL));
        rect.right = std::max(rect.left, rect.right - width);
    }
    return rect;
}

RECT Grown(RECT rect, int by) {
    InflateRect(&rect, by, by);
    return rect;
}

void FillRing(Canvas& canvas, const RECT& ring, int width, const RECT& exclusion, COLORREF color) {
    if (width == 1) {
        FrameExcept(canvas, ring, exclusion, color);
        return;
    }
    const auto& [left, top, right, bottom] = ring;
    FillExcept(canvas, {left, top, right, top + width}, exclusion, color);
    FillExcept(canvas, {left, bottom - width, right, bottom}, exclusion, color);
    FillExcept(canvas, {left, top + width, left + width, bottom - width}, exclusion, color);
    FillExcept(canvas, {right - width, top + width, right, bottom - width}, exclusion, color);
}

BorderMargins MarginsOf(const Canvas& canvas, int border) {
    const BorderStyle* style = StyleOf(border);
    BorderMargins margins = style ? style->margins(canvas) : BorderMargins();
    if (canvas.view().outlines)
        for (int* margin : {&margins.left, &margins.top, &margins.right, &margins.bottom})
            *margin = std::max(*margin, 1);
    return margins;
}

RECT Widened(const RECT& rect, const BorderMargins& margins) {
    return {rect.left - margins.left, rect.top - margins.top, rect.right + margins.right,
            rect.bottom + margins.bottom};
}

void DrawOutlineFrame(Canvas& canvas, const BorderPlace& place) {
    if (IsRectEmpty(place.rect)) return;
    FillRing(canvas, Grown(place.rect, 1), 1, place.caption, GuideColor(canvas.view()));
}

void DrawBorder(Canvas& canvas, BorderPlace& place, int border) {
    if (IsRectEmpty(place.rect)) return;
    if (canvas.view().outlines && !canvas.printing()) DrawOutlineFrame(canvas, place);
    const BorderStyle* style = StyleOf(border);
    if (!style) return;
    // Buttons of a page on the screen can be pressed.
    const bool prints = border == kButtonEdge ? canvas.printing() : canvas.showsPaper();
    const bool runs = canvas.view().running && style->run;
    const auto draw = prints ? style->print : runs ? style->run : style->draw;
    if (draw) draw(canvas, place, border);
}

}  // namespace looks
