// On paper borders are black lines; only what shows a button keeps a bevel.
#include <algorithm>

#include "looks/border.h"

namespace looks {
namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);

void FillPolygon(Canvas& canvas, std::initializer_list<POINT> points, COLORREF color) {
    canvas.useNoPen();
    canvas.useBrush(color);
    Polygon(canvas.dc(), points.begin(), static_cast<int>(points.size()));
}

void PrintDropDownArrow(Canvas& canvas, const RECT& face) {
    const int width = face.right - face.left;
    const int height = face.bottom - face.top;
    const int center = face.left + width / 2;
    const int shaft = std::max(width / 12, 1);
    const int wing = std::min(width, height) / 3;
    const int tip = face.bottom - height / 6;
    FillPolygon(canvas,
                {{center - shaft, face.top + height / 6},
                 {center + shaft, face.top + height / 6},
                 {center + shaft, tip - wing},
                 {center + wing, tip - wing},
                 {center, tip},
                 {center - wing, tip - wing},
                 {center - shaft, tip - wing}},
                kBlack);
}

void PrintBevel(Canvas& canvas, const RECT& rect, int width) {
    const auto& [left, top, right, bottom] = rect;
    FillPolygon(canvas,
                {{left, top},
                 {right, top},
                 {right - width, top + width},
                 {left + width, top + width},
                 {left + width, bottom - width},
                 {left, bottom}},
                GetSysColor(COLOR_BTNHIGHLIGHT));
    FillPolygon(canvas,
                {{right, top},
                 {right, bottom},
                 {left, bottom},
                 {left + width, bottom - width},
                 {right - width, bottom - width},
                 {right - width, top + width}},
                GetSysColor(COLOR_BTNSHADOW));
}

}  // namespace

void PrintFrame(Canvas& canvas, BorderPlace& place, int) {
    const int line = LineWidth(canvas);
    FillRing(canvas, Grown(place.rect, line), line, place.caption, kBlack);
}

// Two frames, with ticks where the corners of a window's border end.
void PrintResizeBorder(Canvas& canvas, BorderPlace& place, int border) {
    const int line = LineWidth(canvas);
    const int reach = MarginsOf(canvas, border).left;
    FillRing(canvas, Grown(place.rect, line), line, place.caption, kBlack);
    const RECT outer = Grown(place.rect, reach);
    FillRing(canvas, outer, line, place.caption, kBlack);

    const auto& [left, top, right, bottom] = place.rect;
    const int cornerHeight = DeviceLength(canvas, GetSystemMetrics(SM_CYSIZE));
    if (bottom - top > 2 * cornerHeight) {
        for (const int y : {top + cornerHeight, bottom - cornerHeight}) {
            canvas.fill({outer.left, y, left, y + line}, kBlack);
            canvas.fill({right, y, outer.right, y + line}, kBlack);
        }
    }
    const int cornerWidth = DeviceLength(canvas, GetSystemMetrics(SM_CXSIZE));
    if (right - left > 2 * cornerWidth) {
        for (const int x : {left + cornerWidth, right - cornerWidth}) {
            canvas.fill({x, outer.top, x + line, top}, kBlack);
            canvas.fill({x, bottom, x + line, outer.bottom}, kBlack);
        }
    }
}

// The text's frame ends in front of the button; the wide form leaves half a button's width between them.
void PrintDropDown(Canvas& canvas, BorderPlace& place, int border) {
    const int line = LineWidth(canvas);
    const RECT whole = Grown(place.rect, line);
    const int width = 3 * (whole.bottom - whole.top) / 4;
    RECT frame = whole;
    if (border != kDropDownWithoutButton)
        frame.right -= width - line + (border == kWideDropDown ? width / 2 : 0);
    FillRing(canvas, frame, line, {}, kBlack);
    if (border == kDropDownWithoutButton) return;
    const RECT button{whole.right - width, whole.top, whole.right, whole.bottom};
    const int bevel = DeviceLength(canvas, 3);
    PrintBevel(canvas, button, bevel);
    const RECT face = Grown(button, -bevel);
    canvas.fill(face, GetSysColor(COLOR_BTNFACE));
    PrintDropDownArrow(canvas, face);
    FillRing(canvas, button, line, {}, kBlack);
}

void PrintButtonEdge(Canvas& canvas, BorderPlace& place, int) {
    const int line = LineWidth(canvas);
    PrintBevel(canvas, Grown(place.rect, -line), line);
    FillRing(canvas, place.rect, line, {}, kBlack);
}

}  // namespace looks
