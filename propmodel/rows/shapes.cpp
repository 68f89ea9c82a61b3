// Lines and shapes: pens, brushes and corners.
#include "painter/parts/design.h"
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
bool TakePixels(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& value) {
    const int pixels = zve::numberIn(value);
    return pixels > 0 && pzvStore(item, row, std::to_string(kxDrawGetPXtoLX(item.painter.surface, pixels)));
}

bool IsSolid(const PZV_ITEM& item) {
    return item.control->number("pen.style") == kSolidPen;
}
void FollowPenColor(const PZV_ITEM& item) {
    if (IsTransparent(item, "pen.color")) pzvStoreInControl(item, "pen.style", std::to_string(kNoPen));
}
void FollowPenStyle(const PZV_ITEM& item) {
    if (!IsSolid(item))
        pzvStoreInControl(item, "pen.width", std::to_string(kxDrawGetPXtoLX(item.painter.surface, 1)));
}
void FollowPenWidth(const PZV_ITEM& item) {
    if (kxDrawGetLXtoPX(item.painter.surface, item.control->number("pen.width")) > 1)
        pzvStoreInControl(item, "pen.style", std::to_string(kSolidPen));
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
    {"background.color", 4441, {.tell = pzvTellBackground, .follow = pzvFollowBackground}},
    {"Brush.color", 4442, {.follow = FollowBrush}},
    {"Brush.hatch", 4443, {.follow = FollowBrush}},
    {"Pen.Color", 4444, {.follow = FollowPenColor}},
    {"Pen.Style", 4445, {.follow = FollowPenStyle}},
    {"Pen.Width", 4446, {.tell = TellPixels, .take = TakePixels, .follow = FollowPenWidth, .shown = IsSolid}},
};

const PZV_PROPERTY kCorners[] = {
    {"EllipseHeight", 4625},
    {"EllipseWidth", 4626},
};

const PZV_PROPERTY kLine[] = {
    {"X1", 5920, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Y1", 5921, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"X2", 5922, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"Y2", 5923, {.tell = pzvTellMeasure, .take = pzvTakeMeasure}},
    {"background.color", 5925, {.tell = pzvTellBackground, .follow = pzvFollowBackground}},
    {"Pen.Color", 5926, {.follow = FollowPenColor}},
    {"Pen.Style", 5927, {.follow = FollowPenStyle}},
    {"Pen.Width", 5928, {.tell = TellPixels, .take = TakePixels, .follow = FollowPenWidth, .shown = IsSolid}},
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
