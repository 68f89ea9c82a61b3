// On paper borders are plain black lines of fixed device pixels; only buttons keep their bevels.
#include <algorithm>

#include "surface/painting/border.h"

namespace surface {

namespace {

constexpr COLORREF kBlack = RGB(0, 0, 0);

RECT grown(RECT rect, int dx, int dy) {
    InflateRect(&rect, dx, dy);
    return rect;
}

void printShadowBox(Canvas& canvas, const RECT& rect) {
    canvas.frame(grown(rect, 1, 1), kBlack);
    canvas.fill({rect.right + 1, rect.top + 2, rect.right + 4, rect.bottom + 4}, kBlack);
    canvas.fill({rect.left + 1, rect.bottom + 1, rect.right + 1, rect.bottom + 4}, kBlack);
}

// Two frames, with ticks where the corners of a window's border end.
void printResizeBorder(Canvas& canvas, const RECT& rect) {
    const RECT inner = grown(rect, 1, 1);
    const RECT outer = grown(rect, GetSystemMetrics(SM_CXFRAME), GetSystemMetrics(SM_CYFRAME));
    canvas.frame(inner, kBlack);
    canvas.frame(outer, kBlack);

    const int cornerHeight = GetSystemMetrics(SM_CYSIZE);
    if (rect.bottom - rect.top > 2 * cornerHeight) {
        for (int y : {rect.top + cornerHeight, rect.bottom - cornerHeight}) {
            canvas.line({outer.left, y}, {inner.left, y}, kBlack);
            canvas.line({inner.right, y}, {outer.right, y}, kBlack);
        }
    }
    const int cornerWidth = GetSystemMetrics(SM_CXSIZE);
    if (rect.right - rect.left > 2 * cornerWidth) {
        for (int x : {rect.left + cornerWidth, rect.right - cornerWidth}) {
            canvas.line({x, outer.top}, {x, inner.top}, kBlack);
            canvas.line({x, inner.bottom}, {x, outer.bottom}, kBlack);
        }
    }
}

void fillPolygon(Canvas& canvas, std::initializer_list<POINT> points, COLORREF color) {
    canvas.useNoPen();
    canvas.useBrush(color);
    Polygon(canvas.dc(), points.begin(), static_cast<int>(points.size()));
}

void printDropDownArrow(Canvas& canvas, const RECT& button, int width, int bevel) {
    const int center = button.left + width / 2;
    const int wing = std::max(width / 4 + (width / 4) % 2, 4);
    const int head = button.bottom - 1 - bevel - wing;
    fillPolygon(canvas,
                {{center - 1, button.top + 1 + bevel},
                 {center + 1, button.top + 1 + bevel},
                 {center + 1, head},
                 {center + wing, head},
                 {center, button.bottom - bevel},
                 {center - wing, head},
                 {center - 1, head}},
                kBlack);
}

void printDropDownButton(Canvas& canvas, const RECT& button, int width) {
    const int bx = std::max(canvas.x().length(3), 1);
    const int by = std::max(canvas.y().length(3), 1);
    const auto& [left, top, right, bottom] = button;
    fillPolygon(canvas,
                {{left, top},
                 {right, top},
                 {right - bx, top + by},
                 {left + bx, top + by},
                 {left + bx, bottom - by},
                 {left, bottom}},
                RGB(255, 255, 255));
    fillPolygon(canvas,
                {{right, top},
                 {right, bottom},
                 {left, bottom},
                 {left + bx, bottom - by},
                 {right - bx, bottom - by},
                 {right - bx, top + by}},
                GetSysColor(COLOR_BTNSHADOW));
    canvas.fill({left + bx, top + by, right - bx, bottom - by}, GetSysColor(COLOR_BTNFACE));
    printDropDownArrow(canvas, button, width, by);
    canvas.frame(button, kBlack);
}

void printDropDown(Canvas& canvas, const RECT& rect, int border) {
    const int width = 3 * (rect.bottom - rect.top + 2) / 4;
    int covered = 0;
    if (border != kDropDownWithoutButton) {
        covered = width - 1 + (border == kWideDropDown ? width / 2 : 0);
    }
    canvas.frame({rect.left - 1, rect.top - 1, rect.right + 1 - covered, rect.bottom + 1}, kBlack);
    if (border != kDropDownWithoutButton) {
        printDropDownButton(canvas, {rect.right + 1 - width, rect.top - 1, rect.right + 1, rect.bottom + 1},
                            width);
    }
}

void printButtonEdge(Canvas& canvas, const RECT& rect) {
    canvas.frame(rect, kBlack);
    const RECT inner = grown(rect, -1, -1);
    const COLORREF light = GetSysColor(COLOR_BTNHIGHLIGHT);
    const COLORREF shadow = GetSysColor(COLOR_BTNSHADOW);
    canvas.fill({inner.left, inner.top, inner.left + 1, inner.bottom}, light);
    canvas.fill({inner.left, inner.top, inner.right, inner.top + 1}, light);
    canvas.fill({inner.left, inner.bottom - 1, inner.right, inner.bottom}, shadow);
    canvas.fill({inner.right - 1, inner.top, inner.right, inner.bottom}, shadow);
}

}  // namespace

void PrintBorder(Canvas& canvas, const RECT& rect, int border) {
    switch (border) {
        case kShadowBox:
            printShadowBox(canvas, rect);
            break;
        case kBox:
        case kLowered:
        case kRaised:
            canvas.frame(grown(rect, 1, 1), kBlack);
            break;
        case kResizeBorder:
            printResizeBorder(canvas, rect);
            break;
        case kUnderline:
            canvas.line({rect.left, rect.bottom + 1}, {rect.right, rect.bottom + 1}, kBlack);
            break;
        case kDropDown:
        case kWideDropDown:
        case kDropDownWithoutButton:
            printDropDown(canvas, rect, border);
            break;
        case kButtonEdge:
            printButtonEdge(canvas, rect);
            break;
        default:
            break;
    }
}

}  // namespace surface
