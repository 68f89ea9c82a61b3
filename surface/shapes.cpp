// Making the gobs that need no more than their fields.
#include <algorithm>

#include "surface/attributes.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"

using namespace surface;

namespace {

struct Strokes {
    HATTR pen;
    HATTR background;
    HATTR brush = nullptr;
};

HGOB MakeShape(HWND window, GobKind kind, HSECTION section, KXUSERDATA data, const Strokes& strokes, int x1,
               int y1, int x2, int y2) {
    const ContextRef context(window);
    if (!context) return nullptr;
    KXDRAW_GOB& gob = MakeGob(*context, kind, section, data);
    gob.pen = AttributeOf(*context, strokes.pen, AttributeKind::Pen);
    gob.background = AttributeOf(*context, strokes.background, AttributeKind::Background);
    gob.brush = AttributeOf(*context, strokes.brush, AttributeKind::Brush);
    return PlaceGob(*context, gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

// Arcs, chords and pies: the angles run through a start and an end point.
HGOB SetRadialPoints(HWND window, HGOB handle, int x3, int y3, int x4, int y4) {
    const GobRef gob(window, handle);
    if (gob) {
        const RECT points = UnitsToPixels(*gob.context, x3, y3, x4, y4);
        gob->start = {points.left, points.top};
        gob->end = {points.right, points.bottom};
        GrowExtents(*gob.context, points);
    }
    return handle;
}

}  // namespace

HGOB kxDrawArc(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, int x1, int y1,
               int x2, int y2, int x3, int y3, int x4, int y4) {
    return SetRadialPoints(window,
                           MakeShape(window, GobKind::Arc, section, data, {pen, background}, x1, y1, x2, y2),
                           x3, y3, x4, y4);
}

HGOB kxDrawChord(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                 int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4) {
    return SetRadialPoints(
        window, MakeShape(window, GobKind::Chord, section, data, {pen, background, brush}, x1, y1, x2, y2),
        x3, y3, x4, y4);
}

HGOB kxDrawPie(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
               int x1, int y1, int x2, int y2, int x3, int y3, int x4, int y4) {
    return SetRadialPoints(
        window, MakeShape(window, GobKind::Pie, section, data, {pen, background, brush}, x1, y1, x2, y2), x3,
        y3, x4, y4);
}

HGOB kxDrawEllipse(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                   int x1, int y1, int x2, int y2) {
    return MakeShape(window, GobKind::Ellipse, section, data, {pen, background, brush}, x1, y1, x2, y2);
}

HGOB kxDrawRect(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                int x1, int y1, int x2, int y2) {
    return MakeShape(window, GobKind::Rectangle, section, data, {pen, background, brush}, x1, y1, x2, y2);
}

HGOB kxDrawRoundRect(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, HATTR brush,
                     int x1, int y1, int x2, int y2, int cornerWidth, int cornerHeight) {
    const HGOB handle =
        MakeShape(window, GobKind::RoundRectangle, section, data, {pen, background, brush}, x1, y1, x2, y2);
    if (const GobRef gob(window, handle); gob) {
        gob->corners = {UnitsToPixelsX(*gob.context, cornerWidth),
                        UnitsToPixelsY(*gob.context, cornerHeight)};
    }
    return handle;
}

HGOB kxDrawLine(HWND window, HSECTION section, KXUSERDATA data, HATTR pen, HATTR background, int x1, int y1,
                int x2, int y2) {
    return MakeShape(window, GobKind::Line, section, data, {pen, background}, x1, y1, x2, y2);
}

HGOB kxDrawCheckbox(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                    int boxStyle, std::string_view text, DWORD color, int border, int alignment,
                    bool textOnLeft, int x1, int y1, int x2, int y2) {
    const ContextRef context(window);
    KXDRAW_ATTR* fontRecord = context ? AttributeOf(*context, font, AttributeKind::Font) : nullptr;
    if (!fontRecord) return nullptr;
    KXDRAW_GOB& gob = MakeGob(*context, GobKind::Checkbox, section, data);
    gob.font = fontRecord;
    gob.background = AttributeOf(*context, background, AttributeKind::Background);
    gob.boxStyle = boxStyle;
    gob.text = text;
    gob.textColor = color;
    gob.border = border;
    gob.alignment = alignment;
    gob.textOnLeft = textOnLeft;
    return PlaceGob(*context, gob, UnitsToPixels(*context, x1, y1, x2, y2));
}

HGOB kxDrawRadioButton(HWND window, HSECTION section, KXUSERDATA data, HATTR font, HATTR background,
                       int boxStyle, int itemCount, int columnsAcross, const char* const* items, DWORD color,
                       int border, bool textOnLeft, int x1, int y1, int x2, int y2) {
    const ContextRef context(window);
    KXDRAW_ATTR* fontRecord = context ? AttributeOf(*context, font, AttributeKind::Font) : nullptr;
    if (!fontRecord) return nullptr;
    KXDRAW_GOB& gob = MakeGob(*context, GobKind::RadioButton, section, data);
    gob.font = fontRecord;
    gob.background = AttributeOf(*context, background, AttributeKind::Background);
    gob.boxStyle = boxStyle;
    gob.columnsAcross = std::max(columnsAcross, 1);
    for (int item = 0; item < itemCount; ++item) gob.items.emplace_back(items[item] ? items[item] : "");
    gob.textColor = color;
    gob.border = border;
    gob.textOnLeft = textOnLeft;
    return PlaceGob(*context, gob, UnitsToPixels(*context, x1, y1, x2, y2));
}
