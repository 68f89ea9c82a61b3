// Pictures, lines and shapes.
#include "painter/load/attributes.h"
#include "painter/load/context.h"

namespace {

HATTR PenOf(const PZV_LOADCONTEXT& context, const ZVE_PEN& pen) {
    return kxDrawPen(context.painter.surface, pen.style.number(), pen.width.number(),
                     static_cast<DWORD>(pen.color.number()));
}

HATTR BrushOf(const PZV_LOADCONTEXT& context, const ZVE_BRUSH& brush) {
    return kxDrawBrush(context.painter.surface, brush.hatch.number(),
                       static_cast<DWORD>(brush.color.number()));
}

// The record of a shape with what its surface object is drawn with.
struct Shape {
    PZV_CONTROL& record;
    HATTR pen, background, brush;
    RECT place;
};
Shape ReadShape(PZV_LOADCONTEXT& context, PZV_KIND kind, const ZVE_SHAPEATTRS& attributes) {
    PZV_CONTROL& record = MakeRecord(context, kind, attributes);
    ReadPlaceExpressions(attributes.place, record);
    record.part = PZV_SHAPEPART{.penColor = ExpressionOf(attributes.pen.color),
                                .penWidth = ExpressionOf(attributes.pen.width),
                                .penStyle = ExpressionOf(attributes.pen.style),
                                .brushColor = ExpressionOf(attributes.brush.color),
                                .brushHatch = ExpressionOf(attributes.brush.hatch),
                                .backgroundColor = ExpressionOf(attributes.background.color)};
    GiveName(context, record, attributes.name);
    return {record, PenOf(context, attributes.pen), BackgroundOf(context, attributes.background),
            BrushOf(context, attributes.brush), PlaceOnSurface(context, attributes.place)};
}

}  // namespace

void BuildBitmap(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_BITMAPATTRS attributes = zveGetBitmapAttrs(control);
    PZV_CONTROL& record = MakeRecord(context, PZV_KIND::BITMAP, attributes);
    ReadPlaceExpressions(attributes.place, record);
    record.part = PZV_BITMAPPART{.border = ExpressionOf(attributes.border),
                                 .fileName = ExpressionOf(attributes.fileName),
                                 .html = HtmlOf(attributes.html)};
    GiveName(context, record, attributes.name);
    const std::string file(attributes.fileName.value);
    const RECT place = PlaceOnSurface(context, attributes.place);
    record.gob =
        kxDrawBitmap(context.painter.surface, context.section, &record, file.c_str(), place.left, place.top,
                     place.right, place.bottom, attributes.invert.number() != 0, attributes.border.number());
}

void BuildLine(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_LINEATTRS attributes = zveGetLineAttrs(control);
    PZV_CONTROL& record = MakeRecord(context, PZV_KIND::LINE, attributes);
    record.x = attributes.x1.expression;
    record.y = attributes.y1.expression;
    record.width = attributes.x2.expression;
    record.height = attributes.y2.expression;
    record.part = PZV_SHAPEPART{.penColor = ExpressionOf(attributes.pen.color),
                                .penWidth = ExpressionOf(attributes.pen.width),
                                .penStyle = ExpressionOf(attributes.pen.style),
                                .brushColor = {},
                                .brushHatch = {},
                                .backgroundColor = ExpressionOf(attributes.background.color)};
    GiveName(context, record, attributes.name);
    record.gob =
        kxDrawLine(context.painter.surface, context.section, &record, PenOf(context, attributes.pen),
                   BackgroundOf(context, attributes.background), SumWithin(attributes.x1.number(), 0),
                   SumWithin(attributes.y1.number(), context.top), SumWithin(attributes.x2.number(), 0),
                   SumWithin(attributes.y2.number(), context.top));
}

void BuildRectangle(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const Shape shape = ReadShape(context, PZV_KIND::RECTANGLE, zveGetRectangleAttrs(control));
    shape.record.gob =
        kxDrawRect(context.painter.surface, context.section, &shape.record, shape.pen, shape.background,
                   shape.brush, shape.place.left, shape.place.top, shape.place.right, shape.place.bottom);
}

void BuildEllipse(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const Shape shape = ReadShape(context, PZV_KIND::ELLIPSE, zveGetEllipseAttrs(control));
    shape.record.gob =
        kxDrawEllipse(context.painter.surface, context.section, &shape.record, shape.pen, shape.background,
                      shape.brush, shape.place.left, shape.place.top, shape.place.right, shape.place.bottom);
}

void BuildRoundRectangle(PZV_LOADCONTEXT& context, const ZVE_CONTROL& control) {
    const ZVE_ROUNDRECTATTRS attributes = zveGetRoundRectAttrs(control);
    const Shape shape = ReadShape(context, PZV_KIND::ROUNDRECTANGLE, attributes);
    shape.record.gob =
        kxDrawRoundRect(context.painter.surface, context.section, &shape.record, shape.pen, shape.background,
                        shape.brush, shape.place.left, shape.place.top, shape.place.right, shape.place.bottom,
                        attributes.cornerWidth.number(), attributes.cornerHeight.number());
}
