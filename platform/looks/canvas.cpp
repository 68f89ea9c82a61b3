#include "looks/canvas.h"

#include <algorithm>
#include <cstdlib>

#include "looks/cut_text.h"

namespace looks {

namespace {

// Keeps sums of device coordinates away from the end of the numbers.
constexpr std::int64_t kFarthest = 0x3FFFFFFF;

int Clamped(std::int64_t coordinate) {
    return static_cast<int>(std::clamp(coordinate, -kFarthest, kFarthest));
}

int Brightness(COLORREF color) {
    return (GetRValue(color) * 3 + GetGValue(color) * 6 + GetBValue(color)) / 10;
}

}  // namespace

double View::fontScale(const KXDRAW_ATTR& font) const {
    return font.font.zoomed && zoom ? zoom / 100.0 : 1.0;
}

COLORREF GuideColor(const View& view) {
    constexpr int kLeastContrast = 32;
    const COLORREF face = GetSysColor(COLOR_BTNFACE);
    const int contrast = Brightness(kxvmColorTranslate(view.ground)) - Brightness(face);
    return std::abs(contrast) < kLeastContrast ? GetSysColor(COLOR_BTNSHADOW) : face;
}

int AxisScale::length(int layout) const {
    return Clamped(std::int64_t{layout} * numerator / denominator);
}

int AxisScale::position(int layout) const {
    return Clamped(std::int64_t{layout} * numerator / denominator + offset);
}

int AxisScale::layoutAt(int position) const {
    return Clamped((std::int64_t{position} - offset) * denominator / numerator);
}

Canvas::Canvas(const View& view, HDC dc, Device device, AxisScale x, AxisScale y, const RECT& area)
    : view_(view), dc_(dc), device_(device), x_(x), y_(y), area_(area), saved_(SaveDC(dc)) {
    clip(area);
}

Canvas::~Canvas() {
    RestoreDC(dc_, saved_);
}

POINT Canvas::toDevice(POINT layout) const {
    return {x_.position(layout.x), y_.position(layout.y)};
}

RECT Canvas::toDevice(const RECT& layout) const {
    return {x_.position(layout.left), y_.position(layout.top), x_.position(layout.right),
            y_.position(layout.bottom)};
}

RECT Canvas::layoutArea() const {
    const int marginX = x_.length(kWidestBorder) + 2;
    const int marginY = y_.length(kWidestBorder) + 2;
    return {x_.layoutAt(area_.left - marginX), y_.layoutAt(area_.top - marginY),
            x_.layoutAt(area_.right + marginX), y_.layoutAt(area_.bottom + marginY)};
}

void Canvas::clip(const RECT& rect) {
    clip_ = rect;
    SelectClipRgn(dc_, win32::Owned(CreateRectRgn(rect.left, rect.top, rect.right, rect.bottom)));
}

void Canvas::clipTo(const RECT& rect) {
    if (rect != clip_) clip(rect);
}

bool Canvas::visible(const RECT& rect) const {
    return rect.left < clip_.right && rect.right > clip_.left && rect.top < clip_.bottom &&
           rect.bottom > clip_.top;
}

win32::Owned<HGDIOBJ>& Canvas::deviceObject(KXDRAW_ATTR& attribute) const {
    return printing() ? attribute.printerObject : attribute.screenObject;
}

void Canvas::select(HPEN pen) {
    if (pen != pen_) {
        SelectObject(dc_, pen);
        pen_ = pen;
    }
}

void Canvas::select(HBRUSH brush) {
    if (brush != brush_) {
        SelectObject(dc_, brush);
        brush_ = brush;
    }
}

void Canvas::usePen(KXDRAW_ATTR& pen) {
    win32::Owned<HGDIOBJ>& object = deviceObject(pen);
    if (!object) {
        // Only thin lines have dashes, and keep them however they are zoomed.
        const bool isDashed = pen.pen.width == 1 && pen.pen.style > PS_SOLID && pen.pen.style < PS_NULL;
        const int width = isDashed && !printing() ? 1 : std::max(x_.length(pen.pen.width), 1);
        object = win32::Owned<HGDIOBJ>(CreatePen(pen.pen.style, width, kxvmColorTranslate(pen.pen.color)));
    }
    select(static_cast<HPEN>(object.get()));
}

void Canvas::usePen(COLORREF color) {
    win32::Owned<HPEN>& pen = pens_[color];
    if (!pen) pen = win32::Owned(CreatePen(PS_SOLID, printing() ? std::max(x_.length(1), 1) : 1, color));
    select(pen);
}

void Canvas::useNoPen() {
    select(GetStockObject(StockPen::Null));
}

void Canvas::useBrush(KXDRAW_ATTR& brush) {
    const BrushLook& look = brush.brush;
    if (look.hatch == kTransparentBrush) {
        useNoBrush();
        return;
    }
    win32::Owned<HGDIOBJ>& object = deviceObject(brush);
    if (!object) {
        const COLORREF color = kxvmColorTranslate(look.color);
        object = win32::Owned<HGDIOBJ>(look.hatched ? CreateHatchBrush(look.hatch, color)
                                                    : CreateSolidBrush(color));
    }
    select(static_cast<HBRUSH>(object.get()));
}

void Canvas::useBrush(COLORREF color) {
    select(brushOf(color));
}

void Canvas::useNoBrush() {
    select(GetStockObject(StockBrush::Null));
}

void Canvas::useMode(int mode) {
    if (mode != mode_) {
        SetBkMode(dc_, mode);
        mode_ = mode;
    }
}

void Canvas::useTransparentMode() {
    useMode(TRANSPARENT);
}

void Canvas::useBackground(const KXDRAW_ATTR& background) {
    if (!IsOpaque(background)) {
        useTransparentMode();
        return;
    }
    useMode(OPAQUE);
    SetBkColor(dc_, kxvmColorTranslate(background.background.color));
}

const TEXTMETRIC& Canvas::useFont(KXDRAW_ATTR& font) {
    win32::Owned<HGDIOBJ>& object = deviceObject(font);
    if (!object) {
        const double scale =
            printing() ? static_cast<double>(y_.numerator) / y_.denominator : view_.fontScale(font);
        object = win32::Owned<HGDIOBJ>(CreateAttributeFont(font.font, view_.dpiY, scale));
    }
    useFont(static_cast<HFONT>(object.get()));
    return metrics_;
}

void Canvas::useFont(HFONT font) {
    if (font != font_) {
        SelectObject(dc_, font);
        font_ = font;
        GetTextMetrics(dc_, &metrics_);
    }
}

void Canvas::useTextColor(COLORREF color) {
    if (color != textColor_) {
        SetTextColor(dc_, color);
        textColor_ = color;
    }
}

HBRUSH Canvas::brushOf(COLORREF color) {
    win32::Owned<HBRUSH>& brush = brushes_[color];
    if (!brush) brush = win32::Owned(CreateSolidBrush(color));
    return brush;
}

void Canvas::fill(const RECT& rect, COLORREF color) {
    if (!IsRectEmpty(rect)) FillRect(dc_, rect, brushOf(color));
}

void Canvas::frameAround(const RECT& rect, COLORREF color) {
    FrameRect(dc_, rect, brushOf(color));
}

void Canvas::frame(const RECT& rect, COLORREF color) {
    usePen(color);
    useNoBrush();
    Rectangle(dc_, rect.left, rect.top, rect.right, rect.bottom);
}

void Canvas::line(POINT from, POINT to, COLORREF color) {
    usePen(color);
    MoveToEx(dc_, from.x, from.y, nullptr);
    LineTo(dc_, to.x, to.y);
}

void Canvas::drawText(std::string_view text, RECT rect, UINT format) {
    if (IsRectEmpty(rect)) return;
    text = WhatCanShow(text, {rect.right - rect.left, rect.bottom - rect.top});
    useTransparentMode();
    if (format & kJustifiedText)
        kxvmDrawTextJustified(dc_, text, rect, format & ~kJustifiedText);
    else
        DrawText(dc_, text, &rect, format);
}

}  // namespace looks
