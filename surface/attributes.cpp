#include "surface/attributes.h"

#include <algorithm>
#include <cstdlib>

#include "surface/geometry.h"
#include "surface/painting.h"
#include "win32/owned.h"

namespace surface {
namespace {

constexpr BYTE kFixedPitch = 1;
constexpr BYTE kVariablePitch = 2;

template <class Look>
KXDRAW_ATTR& Intern(KXDRAW_CONTEXT& context, AttributeKind kind, Look KXDRAW_ATTR::*member,
                    const Look& look) {
    KXDRAW_ATTR*& known = context.attributeOfLook[look];
    if (!known) {
        known = &context.attributes.add(std::make_unique<KXDRAW_ATTR>());
        known->kind = kind;
        (*known).*member = look;
    }
    return *known;
}

TEXTMETRIC Measure(const KXDRAW_CONTEXT& context, const FontLook& look) {
    const win32::WindowDC dc(context.window);
    const win32::Selected font(dc, win32::Owned(CreateAttributeFont(look, context.dpiY, 1)));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    return metrics;
}

}  // namespace

KXDRAW_ATTR* AttributeOf(const KXDRAW_CONTEXT& context, HATTR handle, AttributeKind kind) {
    KXDRAW_ATTR* attribute = context.attributes.find(handle);
    return attribute && attribute->kind == kind ? attribute : nullptr;
}

KXDRAW_ATTR& InternFont(KXDRAW_CONTEXT& context, const FontLook& look) {
    if (const auto known = context.attributeOfLook.find(look); known != context.attributeOfLook.end())
        return *known->second;
    const TEXTMETRIC metrics = Measure(context, look);
    FontLook inPoints = look;
    if (look.height >= 0)
        inPoints.height = -MulDiv(metrics.tmHeight - metrics.tmInternalLeading, 72, context.dpiY);
    KXDRAW_ATTR& font = Intern(context, AttributeKind::Font, &KXDRAW_ATTR::font, inPoints);
    font.lineHeight = metrics.tmHeight + metrics.tmExternalLeading;
    font.averageWidth = metrics.tmAveCharWidth ? metrics.tmAveCharWidth : 4;
    // The next one that asks for this height in pixels needs no measuring.
    context.attributeOfLook[look] = &font;
    return font;
}

void DropZoomedObjects(KXDRAW_CONTEXT& context) {
    context.attributes.forEach([](KXDRAW_ATTR& attribute) {
        if (attribute.kind == AttributeKind::Pen ||
            (attribute.kind == AttributeKind::Font && attribute.font.zoomed))
            attribute.screenObject = {};
    });
}

}  // namespace surface

using namespace surface;

HATTR kxDrawBkgrnd(HWND window, int mode, DWORD color) {
    const ContextRef context(window);
    if (!context) return nullptr;
    return Intern(*context, AttributeKind::Background, &KXDRAW_ATTR::background, BackgroundOf(mode, color))
        .handle;
}

HATTR kxDrawBrush(HWND window, int style, DWORD color) {
    const ContextRef context(window);
    if (!context) return nullptr;
    return Intern(*context, AttributeKind::Brush, &KXDRAW_ATTR::brush, BrushOf(style, color)).handle;
}

HATTR kxDrawPen(HWND window, int style, int width, DWORD color) {
    const ContextRef context(window);
    if (!context) return nullptr;
    const PenLook look = PenOf(style, UnitsToPixelsX(*context, width), color);
    return Intern(*context, AttributeKind::Pen, &KXDRAW_ATTR::pen, look).handle;
}

HATTR kxDrawFont(HWND window, int height, int width, int weight, bool italic, bool underline, bool strikeOut,
                 int charSet, int pitch, int family, std::string_view face, bool zoomed) {
    const ContextRef context(window);
    if (!context) return nullptr;
    FontLook look;
    look.height = height < 0 ? height : UnitsToPixelsY(*context, height);
    look.width = UnitsToPixelsX(*context, width);
    look.weight = weight;
    look.italic = italic;
    look.underline = underline;
    look.strikeOut = strikeOut;
    look.charSet = charSet;
    look.pitchAndFamily = PitchAndFamily(pitch, family);
    look.face = face;
    look.zoomed = zoomed;
    return InternFont(*context, look).handle;
}

DWORD kxDrawGetBk(HWND window, HATTR background, KXDRAW_BKINFO* info) {
    const ContextRef context(window);
    const KXDRAW_ATTR* attribute =
        context ? AttributeOf(*context, background, AttributeKind::Background) : nullptr;
    if (!attribute) return 0;
    *info = {attribute->background.mode, attribute->background.color};
    return info->color;
}

void kxDrawGetBrush(HWND window, HATTR brush, KXDRAW_BRUSHINFO* info) {
    const ContextRef context(window);
    const KXDRAW_ATTR* attribute = context ? AttributeOf(*context, brush, AttributeKind::Brush) : nullptr;
    if (!attribute) return;
    *info = {attribute->brush.color, StyleOfBrush(attribute->brush)};
}

void kxDrawGetPen(HWND window, HATTR pen, KXDRAW_PENINFO* info) {
    const ContextRef context(window);
    if (const KXDRAW_ATTR* attribute = context ? AttributeOf(*context, pen, AttributeKind::Pen) : nullptr) {
        const PenLook& look = attribute->pen;
        *info = {look.style, PixelsToUnitsX(*context, look.width), look.color};
    }
}

void kxDrawGetFont(HWND window, HATTR font, KXDRAW_FONTINFO* info) {
    const ContextRef context(window);
    const KXDRAW_ATTR* attribute = context ? AttributeOf(*context, font, AttributeKind::Font) : nullptr;
    if (!attribute) return;
    const FontLook& look = attribute->font;
    const int family = look.pitchAndFamily >> 4;
    info->height = look.height < 0 ? look.height : PixelsToUnitsY(*context, look.height);
    info->width = PixelsToUnitsX(*context, look.width);
    info->weight = look.weight;
    info->italic = look.italic;
    info->underline = look.underline;
    info->strikeOut = look.strikeOut;
    info->charSet = static_cast<BYTE>(look.charSet);
    info->pitch = look.pitchAndFamily & kFixedPitch ? 1 : look.pitchAndFamily & kVariablePitch ? 2 : 0;
    info->family = family <= 5 ? family : 0;
    info->face = look.face;
    info->lineHeight = PixelsToUnitsY(*context, attribute->lineHeight);
}

HFONT kxDrawGetFontHandle(HWND window, HATTR font) {
    const ContextRef context(window);
    KXDRAW_ATTR* attribute = context ? AttributeOf(*context, font, AttributeKind::Font) : nullptr;
    return attribute ? ScreenFont(*context, *attribute) : nullptr;
}
