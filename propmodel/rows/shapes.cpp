// Lines and shapes: pens, brushes and corners.
#include "painter/parts/design.h"
#include "propmodel/rows/descriptors.h"
#include "propmodel/rows/rows.h"
#include "runtime/runtime.h"

namespace {

constexpr int kSolidPen = 0;
constexpr int kNoPen = 5;
constexpr int kSolidBrush = 6;
constexpr int kNoBrush = 7;

bool IsTransparent(const PZV_ITEM& item, zve::PropertyId color) {
    return static_cast<DWORD>(item.control->number(color)) & COLORNUMBER_TRANSPARENT;
}

// ---- Pens: only a solid one can be wider than a pixel ----

std::string TellPixels(const PZV_ITEM& item, const PZV_PROPERTY& row) {
    return std::to_string(kxDrawGetLXtoPX(item.painter.surface, pzvStoredNumber(item, row)));
}
bool SetPixels(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const int pixels = zve::numberIn(value);
    return pixels > 0 && pzvStore(item, row, std::to_string(kxDrawGetPXtoLX(item.painter.surface, pixels)));
}

bool IsSolid(const PZV_ITEM& item) {
    return item.control->number("pen.style") == kSolidPen;
}
// A transparent one has a style of its own, whatever else is chosen.
void FollowPenColor(const PZV_ITEM& item) {
    if (IsTransparent(item, "pen.color")) pzvStoreInControl(item, "pen.style", std::to_string(kNoPen));
}
void FollowPenStyle(const PZV_ITEM& item) {
    if (!IsSolid(item))
        pzvStoreInControl(item, "pen.width", std::to_string(kxDrawGetPXtoLX(item.painter.surface, 1)));
    FollowPenColor(item);
}
void FollowPenWidth(const PZV_ITEM& item) {
    if (kxDrawGetLXtoPX(item.painter.surface, item.control->number("pen.width")) > 1)
        pzvStoreInControl(item, "pen.style", std::to_string(kSolidPen));
    FollowPenColor(item);
}

// ---- Brushes: a transparent one is a hatch of its own ----

void FollowBrush(const PZV_ITEM& item) {
    if (!IsTransparent(item, "brush.color")) return;
    if (item.control->number("brush.hatch") == kSolidBrush)
        pzvStoreInControl(item, "brush.hatch", std::to_string(kNoBrush));
    else if (item.control->number("brush.hatch") != kNoBrush)
        pzvStoreInControl(item, "brush.color",
                          std::to_string(static_cast<DWORD>(item.control->number("brush.color")) &
                                         ~COLORNUMBER_TRANSPARENT));
}

const PZV_PROPERTY kShape[] = {
    {"background.color",
     COLOR("General", "Background Color") "\tShowTransparent=true\tExpression=true",
     {.tell = pzvTellBackground, .follow = pzvFollowBackground}},
    {"Brush.color",
     COLOR("General", "Brush Color") "\tShowTransparent=true\tExpression=true",
     {.follow = FollowBrush}},
    {"Brush.hatch",
     CHOICE("General", "Brush Hatch",
            "Horizontal (0)|Bdiagonal (1)|Vertical (2)|Cross (3)|Fdiagonal (4)|DiagCross (5)|Solid "
            "(6)|Transparent (7)",
            "0|1|2|3|4|5|6|7") "\tImages=103|24|3|0|6|5|2|1|4|-1\tExpression=true",
     {.follow = FollowBrush}},
    {"Pen.Color",
     COLOR("General", "Pen Color") "\tShowTransparent=true\tExpression=true",
     {.follow = FollowPenColor}},
    {"Pen.Style", PEN_STYLE, {.follow = FollowPenStyle}},
    {"Pen.Width",
     NUMBER("General", "Pen Width") "\tMin=1\tExpression=true",
     {.tell = TellPixels, .set = SetPixels, .follow = FollowPenWidth, .shown = IsSolid}},
};

const PZV_PROPERTY kCorners[] = {
    {"EllipseHeight", NUMBER("General", "Ellipse Height") "\tMin=-2147483648\tMax=2147483647"},
    {"EllipseWidth", NUMBER("General", "Ellipse Width") "\tMin=-2147483648\tMax=2147483647"},
};

const PZV_PROPERTY kLine[] = {
    {"X1",
     MEASURE("Position", "X1") "\tHelp=911\tExpression=true",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Y1",
     MEASURE("Position", "Y1") "\tHelp=911\tExpression=true",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"X2",
     MEASURE("Position", "X2") "\tHelp=911\tExpression=true",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"Y2",
     MEASURE("Position", "Y2") "\tHelp=911\tExpression=true",
     {.tell = pzvTellMeasure, .set = pzvSetMeasure}},
    {"background.color",
     COLOR("General", "Background Color") "\tShowTransparent=true\tHelp=911",
     {.tell = pzvTellBackground, .follow = pzvFollowBackground}},
    {"Pen.Color",
     COLOR("General", "Pen Color") "\tShowTransparent=true\tExpression=true",
     {.follow = FollowPenColor}},
    {"Pen.Style", PEN_STYLE "\tHelp=911", {.follow = FollowPenStyle}},
    {"Pen.Width",
     NUMBER("General", "Pen Width") "\tMin=1\tExpression=true",
     {.tell = TellPixels, .set = SetPixels, .follow = FollowPenWidth, .shown = IsSolid}},
};

}  // namespace

PZV_PROPERTIES pzvShapeProperties() {
    return kShape;
}
PZV_PROPERTIES pzvCornerProperties() {
    return kCorners;
}
PZV_PROPERTIES pzvLineProperties() {
    return kLine;
}
