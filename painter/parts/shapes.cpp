// Pictures, lines and shapes.
#include "looks/codes.h"
#include "painter/parts/drawing.h"
#include "runtime/runtime.h"

namespace {

HATTR PenOf(const PZV_DRAWING& drawing, const ZVE_PEN& pen) {
    return kxDrawPen(drawing.surface(), pen.style.number(), pen.width.number(),
                     static_cast<DWORD>(pen.color.number()));
}

HATTR BrushOf(const PZV_DRAWING& drawing, const ZVE_BRUSH& brush) {
    return kxDrawBrush(drawing.surface(), brush.hatch.number(), static_cast<DWORD>(brush.color.number()));
}

HGOB DrawFilled(const PZV_DRAWING& drawing, decltype(kxDrawRect)* draw) {
    const ZVE_SHAPEATTRS attributes = zveGetRectangleAttrs(drawing.source());
    const RECT& place = drawing.place;
    return draw(drawing.surface(), drawing.band, &drawing.control, PenOf(drawing, attributes.pen),
                BackgroundOf(drawing, attributes.background), BrushOf(drawing, attributes.brush), place.left,
                place.top, place.right, place.bottom);
}

}  // namespace

HGOB pzvDrawBitmap(const PZV_DRAWING& drawing) {
    const ZVE_BITMAPATTRS attributes = zveGetBitmapAttrs(drawing.source());
    const std::string name(attributes.fileName.value), expression(attributes.fileName.expression);
    const std::string file = kxvmPictureBeside(drawing.painter.folder, name);
    const RECT& place = drawing.place;
    const HGOB gob = kxDrawBitmap(drawing.surface(), drawing.band, &drawing.control, file.c_str(), place.left,
                                  place.top, place.right, place.bottom, attributes.invert.number() != 0,
                                  looks::BorderOfObject(attributes.border.number()));
    kxDrawSetBitmapTexts(drawing.surface(), gob, PlaceholderFont(drawing.painter),
                         {expression.empty() ? name : expression, drawing.control.name});
    return gob;
}

HGOB pzvDrawLine(const PZV_DRAWING& drawing) {
    const ZVE_LINEATTRS attributes = zveGetLineAttrs(drawing.source());
    const RECT& place = drawing.place;
    return kxDrawLine(drawing.surface(), drawing.band, &drawing.control, PenOf(drawing, attributes.pen),
                      BackgroundOf(drawing, attributes.background), place.left, place.top, place.right,
                      place.bottom);
}

HGOB pzvDrawRectangle(const PZV_DRAWING& drawing) {
    return DrawFilled(drawing, kxDrawRect);
}

HGOB pzvDrawEllipse(const PZV_DRAWING& drawing) {
    return DrawFilled(drawing, kxDrawEllipse);
}

HGOB pzvDrawRoundRectangle(const PZV_DRAWING& drawing) {
    const ZVE_ROUNDRECTATTRS attributes = zveGetRoundRectAttrs(drawing.source());
    const RECT& place = drawing.place;
    return kxDrawRoundRect(drawing.surface(), drawing.band, &drawing.control, PenOf(drawing, attributes.pen),
                           BackgroundOf(drawing, attributes.background), BrushOf(drawing, attributes.brush),
                           place.left, place.top, place.right, place.bottom, attributes.cornerWidth.number(),
                           attributes.cornerHeight.number());
}
