#include "control/layout/control_look.h"

#include <algorithm>

#include "control/layout/measuring.h"
#include "engine/iterator/edit_options.h"
#include "looks/graph/graph.h"
#include "looks/number_text.h"

namespace control {
namespace {

// Who designs a text sees how much of it shows, but not how long those of the rows are.
constexpr UINT kOfRows = DT_NOPREFIX | DT_WORDBREAK | DT_END_ELLIPSIS;

DWORD ColorFrom(const ZVE_ATTR& color, DWORD whenUnset = 0) {
    return static_cast<DWORD>(color.number(static_cast<std::int32_t>(whenUnset)));
}

}  // namespace

SIZE ScreenResolution() {
    const Measuring dc;
    return {GetDeviceCaps(dc, LOGPIXELSX), GetDeviceCaps(dc, LOGPIXELSY)};
}

FormReader::FormReader(const ZVE_OBJECT& object, looks::AttributeSet& attributes)
    : object_(object),
      attributes_(attributes),
      units_(zveGetObjectSettings(&object).units),
      dpi_(ScreenResolution()) {}

RECT FormReader::placeOf(const ZVE_PLACE& place) const {
    const std::int64_t x = place.x.number(), y = place.y.number();
    return {pixelsX(x), pixelsY(y), pixelsX(x + place.width.number()), pixelsY(y + place.height.number())};
}

std::string FormReader::pictureCalled(const ZVE_ATTR& name) const {
    return kxvmPictureBeside(object_.folder, std::string(name.value));
}

looks::KXDRAW_ATTR* FormReader::fontOf(const ZVE_FONT& font) const {
    const int height = font.height.number();
    return attributes_.font(
        {.height = height < 0 ? height : pixelsY(height),
         .width = pixelsX(font.width.number()),
         .weight = font.weight.number(400),
         .italic = font.italic.number() != 0,
         .underline = font.underline.number() != 0,
         .strikeOut = font.strikethrough.number() != 0,
         .charSet = font.charset.number(),
         .pitchAndFamily = looks::PitchAndFamily(font.pitch.number(), font.family.number()),
         .face = std::string(font.face.value),
         .zoomed = true,
         .escapement = font.escapement.number()});
}

void FormReader::readTextual(const ZVE_TEXTUALATTRS& attributes, Form& form) const {
    form.place = placeOf(attributes.place);
    form.visible = attributes.visible.number(1) != 0;
    form.look.font = fontOf(attributes.font);
    form.look.background = attributes_.background(
        looks::BackgroundOf(attributes.background.mode.number(),
                            ColorFrom(attributes.background.color, COLORNUMBER_TRANSPARENT)));
    form.look.textColor = ColorFrom(attributes.color);
    form.look.border = looks::BorderOfObject(attributes.border.number());
}

Html FormReader::htmlOf(const ZVE_HTML& html) {
    return {std::string(html.link.value), std::string(html.linkTarget.value),
            std::string(html.appendedHtml.value), html.valueIsHtml.number() != 0};
}

void FormReader::readColumn(const ZVE_CONTROL& control, Form& form) const {
    const ZVE_COLUMNATTRS attributes = zveGetColumnAttrs(control);
    const std::uint32_t style = attributes.editStyle;
    looks::Look& look = form.look;
    readTextual(attributes, form);
    form.isProtected = attributes.protect.number() != 0;
    form.html = htmlOf(attributes.html);
    const bool masked = style & kEditMaskStyle && !(style & zve::MASK_USES_FORMAT);
    form.format = masked ? attributes.editFormat : attributes.format.value;
    look.textFlags = kOfRows | looks::AlignmentFlags(attributes.alignment.number());
    look.rightToLeft = attributes.rightToLeft;
    look.alignment = attributes.alignment.number();
    look.boxStyle = looks::BoxOfStyle(style);
    look.textOnLeft = looks::HasTextOnLeft(style);
    look.columnsAcross = std::max(attributes.limit, 1);
    const int ofStyle = looks::BorderOfStyle(style);
    (look.border ? look.secondBorder : look.border) = ofStyle;
}

void FormReader::readButton(const ZVE_CONTROL& control, Form& form) const {
    const ZVE_BUTTONATTRS attributes = zveGetButtonAttrs(control);
    readTextual(attributes, form);
    form.look.text = attributes.text.value;
    form.look.textFlags =
        looks::ButtonFlags(attributes.horizontalAlignment.number(), attributes.verticalAlignment.number());
    form.look.pictureFile = pictureCalled(attributes.fileName);
    form.look.action = attributes.action.number();
    form.look.defaultPicture = attributes.defaultPicture;
    form.look.enabled = attributes.enabled;
}

void FormReader::readShape(const ZVE_SHAPEATTRS& attributes, Form& form) const {
    form.place = placeOf(attributes.place);
    form.visible = attributes.visible.number(1) != 0;
    form.look.pen =
        attributes_.pen(looks::PenOf(attributes.pen.style.number(), pixelsX(attributes.pen.width.number()),
                                     ColorFrom(attributes.pen.color)));
    form.look.brush =
        attributes_.brush(looks::BrushOf(attributes.brush.hatch.number(), ColorFrom(attributes.brush.color)));
    form.look.background = attributes_.background(
        looks::BackgroundOf(attributes.background.mode.number(),
                            ColorFrom(attributes.background.color, COLORNUMBER_TRANSPARENT)));
}

void FormReader::readLine(const ZVE_CONTROL& control, Form& form) const {
    const ZVE_LINEATTRS attributes = zveGetLineAttrs(control);
    form.place = {pixelsX(attributes.x1.number()), pixelsY(attributes.y1.number()),
                  pixelsX(attributes.x2.number()), pixelsY(attributes.y2.number())};
    form.visible = attributes.visible.number(1) != 0;
    form.look.pen =
        attributes_.pen(looks::PenOf(attributes.pen.style.number(), pixelsX(attributes.pen.width.number()),
                                     ColorFrom(attributes.pen.color)));
}

template <class Attributes>
void FormReader::readFramed(const Attributes& attributes, Form& form) const {
    form.place = placeOf(attributes.place);
    form.visible = attributes.visible.number(1) != 0;
    form.look.border = looks::BorderOfObject(attributes.border.number());
}

template <class Attributes>
void FormReader::readEmbedded(const Attributes& attributes, Form& form) const {
    constexpr int kPoints = 10;
    readFramed(attributes, form);
    form.look.text = attributes.clientName;
    form.look.font = attributes_.font({.height = -kPoints, .face = "Arial", .zoomed = true});
}

void FormReader::readPicture(const ZVE_CONTROL& control, Form& form) const {
    const ZVE_BITMAPATTRS attributes = zveGetBitmapAttrs(control);
    readFramed(attributes, form);
    form.html = htmlOf(attributes.html);
    form.look.pictureFile = pictureCalled(attributes.fileName);
    form.look.invert = attributes.invert.number() != 0;
}

Form FormReader::read(const ZVE_CONTROL& control) const {
    Form form;
    form.pointer = control.value("pointer");
    switch (zveGetControlKind(control)) {
        case ZVE_CONTROLKIND::TEXT: {
            const ZVE_TEXTATTRS attributes = zveGetTextAttrs(control);
            readTextual(attributes, form);
            form.html = htmlOf(attributes.html);
            form.look.text = attributes.text.value;
            form.look.textFlags = DT_WORDBREAK | looks::AlignmentFlags(attributes.alignment.number());
            // Only who designs a text marks a letter in it; a "&" among the rows is one.
            if (!attributes.text.expression.empty()) form.look.textFlags |= DT_NOPREFIX;
            break;
        }
        case ZVE_CONTROLKIND::COMPUTE: {
            const ZVE_COMPUTEATTRS attributes = zveGetComputeAttrs(control);
            readTextual(attributes, form);
            form.html = htmlOf(attributes.html);
            form.format = attributes.format.value;
            form.look.textFlags =
                kOfRows | looks::kComputedText | looks::AlignmentFlags(attributes.alignment.number());
            break;
        }
        case ZVE_CONTROLKIND::GROUPBOX: {
            const ZVE_GROUPBOXATTRS attributes = zveGetGroupBoxAttrs(control);
            readTextual(attributes, form);
            form.look.text = attributes.text.value;
            form.look.rightToLeft = attributes.rightToLeft;
            break;
        }
        case ZVE_CONTROLKIND::COLUMN:
            readColumn(control, form);
            break;
        case ZVE_CONTROLKIND::BUTTON:
            readButton(control, form);
            break;
        case ZVE_CONTROLKIND::RECTANGLE:
            readShape(zveGetRectangleAttrs(control), form);
            break;
        case ZVE_CONTROLKIND::ELLIPSE:
            readShape(zveGetEllipseAttrs(control), form);
            break;
        case ZVE_CONTROLKIND::ROUNDRECTANGLE: {
            const ZVE_ROUNDRECTATTRS attributes = zveGetRoundRectAttrs(control);
            readShape(attributes, form);
            form.look.corners = {pixelsX(attributes.cornerWidth.number()),
                                 pixelsY(attributes.cornerHeight.number())};
            break;
        }
        case ZVE_CONTROLKIND::LINE:
            readLine(control, form);
            break;
        case ZVE_CONTROLKIND::BITMAP:
            readPicture(control, form);
            break;
        case ZVE_CONTROLKIND::GRAPH:
            readFramed(zveGetGraphAttrs(&object_, control), form);
            form.graph = std::make_shared<const ZVE_GRAPH>(looks::graph::ReadGraph(object_, control, dpi_));
            break;
        case ZVE_CONTROLKIND::REPORT:
            readFramed(zveGetReportAttrs(control), form);
            break;
        case ZVE_CONTROLKIND::OLE:
            readEmbedded(zveGetOleAttrs(control), form);
            break;
        case ZVE_CONTROLKIND::TABLEBLOB:
            readEmbedded(zveGetTableBlobAttrs(&object_, control), form);
            break;
        case ZVE_CONTROLKIND::CROSSTAB:
            form.visible = false;
            break;
    }
    return form;
}

}  // namespace control
