// Backgrounds, brushes, fonts and pens, shared by all that look alike.
#pragma once

#include <compare>
#include <variant>

#include "runtime/drawing/drawing.h"
#include "win32/owned.h"

struct KxAttributeHandle;

namespace looks {

enum class AttributeKind { Background, Brush, Font, Pen };

constexpr int kTransparentBrush = 7;

struct BackgroundLook {
    int mode = 2;  // 1 transparent, 2 opaque
    DWORD color = 0;
    auto operator<=>(const BackgroundLook&) const = default;
};
struct BrushLook {
    bool hatched = false;
    int hatch = 0;  // kTransparentBrush: paints nothing
    DWORD color = 0;
    auto operator<=>(const BrushLook&) const = default;
};
struct PenLook {
    int style = 0;
    int width = 1;  // pixels
    DWORD color = 0;
    auto operator<=>(const PenLook&) const = default;
};
struct FontLook {
    int height = 0;  // negative: points, or such parts of them
    int perPoint = 1;
    int width = 0;  // pixels
    int weight = 400;
    bool italic = false;
    bool underline = false;
    bool strikeOut = false;
    int charSet = 0;
    BYTE pitchAndFamily = 0;
    std::string face;
    bool zoomed = false;
    int escapement = 0;  // to the left, in tenths of a degree
    auto operator<=>(const FontLook&) const = default;
};

using AttributeLook = std::variant<BackgroundLook, BrushLook, PenLook, FontLook>;

struct KXDRAW_ATTR {
    KxAttributeHandle* handle = nullptr;  // in the owner's table, if it keeps one
    AttributeKind kind = AttributeKind::Background;
    BackgroundLook background;
    BrushLook brush;
    PenLook pen;
    FontLook font;

    // Of the unzoomed font, in pixels: sizes in a layout must not depend on how it is looked at.
    int lineHeight = 0;
    int averageWidth = 0;

    // Made when first drawn; of the screen at its current zoom, and of the printer while a job runs.
    win32::Owned<HGDIOBJ> screenObject;
    win32::Owned<HGDIOBJ> printerObject;
};

// The font for a device of that resolution, with its sizes multiplied by scale.
HFONT CreateAttributeFont(const FontLook& look, int dpiY, double scale);

}  // namespace looks
