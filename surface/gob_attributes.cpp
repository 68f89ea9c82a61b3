// The attributes of single gobs, and which kinds have them.
#include <array>
#include <utility>

#include "surface/attributes.h"
#include "surface/geometry.h"

namespace surface {
namespace {

constexpr GobTraits kShape{.pen = true, .brush = true, .background = true};
constexpr GobTraits kStroke{.pen = true, .background = true};
constexpr GobTraits kWritten{.background = true, .textStyle = true, .border = true};
constexpr GobTraits kFramed{.border = true};

// In the order of GobKind.
constexpr std::array<GobTraits, 17> kTraits{
    kStroke,      // arc
    kFramed,      // bitmap
    kWritten,     // checkbox
    kShape,       // chord
    kShape,       // ellipse
    kFramed,      // graph
    GobTraits{},  // group
    kStroke,      // line
    kFramed,      // OLE object
    kShape,       // pie
    kWritten,     // radio button
    kShape,       // rectangle
    kFramed,      // nested report
    kShape,       // round rectangle
    kWritten,     // text
    kWritten,     // button
    kWritten,     // group box
};

}  // namespace

const GobTraits& TraitsOf(GobKind kind) {
    return kTraits[static_cast<std::size_t>(kind)];
}

}  // namespace surface

using namespace surface;

namespace {

HATTR AttributeOfGob(HWND window, HGOB handle, bool GobTraits::*trait, KXDRAW_ATTR* GobLook::*member) {
    const GobRef gob(window, handle);
    return gob && TraitsOf(gob->kind).*trait ? HandleOf((*gob.gob).*member) : nullptr;
}

void SetAttributeOfGob(HWND window, HGOB handle, HATTR value, AttributeKind kind, bool GobTraits::*trait,
                       KXDRAW_ATTR* GobLook::*member) {
    const GobRef gob(window, handle);
    if (!gob) return;
    gob.context->modified = true;
    KXDRAW_ATTR* attribute = AttributeOf(*gob.context, value, kind);
    if (attribute && TraitsOf(gob->kind).*trait) {
        InvalidateGob(*gob.context, *gob.gob);
        (*gob.gob).*member = attribute;
        InvalidateGob(*gob.context, *gob.gob);
    }
}

}  // namespace

HATTR kxDrawGetGobPen(HWND window, HGOB gob) {
    return AttributeOfGob(window, gob, &GobTraits::pen, &KXDRAW_GOB::pen);
}

HATTR kxDrawGetGobBrush(HWND window, HGOB gob) {
    return AttributeOfGob(window, gob, &GobTraits::brush, &KXDRAW_GOB::brush);
}

HATTR kxDrawGetGobBk(HWND window, HGOB gob) {
    return AttributeOfGob(window, gob, &GobTraits::background, &KXDRAW_GOB::background);
}

void kxDrawSetGobPen(HWND window, HGOB handle, HATTR pen) {
    SetAttributeOfGob(window, handle, pen, AttributeKind::Pen, &GobTraits::pen, &KXDRAW_GOB::pen);
    if (const GobRef gob(window, handle); gob) {
        // A wider pen reaches further.
        gob.context->index.changed(*gob.gob);
        InvalidateAll(*gob.context, false);
    }
}

void kxDrawSetGobBrush(HWND window, HGOB gob, HATTR brush) {
    SetAttributeOfGob(window, gob, brush, AttributeKind::Brush, &GobTraits::brush, &KXDRAW_GOB::brush);
}

void kxDrawSetGobBk(HWND window, HGOB gob, HATTR background) {
    SetAttributeOfGob(window, gob, background, AttributeKind::Background, &GobTraits::background,
                      &KXDRAW_GOB::background);
}

HATTR kxDrawGetTextFont(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob && TraitsOf(gob->kind).textStyle ? HandleOf(gob->font) : ATTR_NONE;
}

HATTR kxDrawSetTextFont(HWND window, HGOB handle, HATTR font) {
    const GobRef gob(window, handle);
    const HATTR before = gob && TraitsOf(gob->kind).textStyle ? HandleOf(gob->font) : nullptr;
    if (before) gob->fittedFont = gob->font;
    SetAttributeOfGob(window, handle, font, AttributeKind::Font, &GobTraits::textStyle, &KXDRAW_GOB::font);
    return before;
}

DWORD kxDrawGetTextColor(HWND window, HGOB handle) {
    const GobRef gob(window, handle);
    return gob && TraitsOf(gob->kind).textStyle ? gob->textColor : TEXTCOLOR_NONE;
}

DWORD kxDrawSetTextColor(HWND window, HGOB handle, DWORD color) {
    const GobRef gob(window, handle);
    if (!gob) return TEXTCOLOR_NONE;
    gob.context->modified = true;
    if (!TraitsOf(gob->kind).textStyle) return TEXTCOLOR_NONE;
    InvalidateGob(*gob.context, *gob.gob);
    return std::exchange(gob->textColor, color);
}
