#include "win32/gdi/ink.h"

namespace win32 {
namespace {

constexpr std::uint8_t kHatches[][8] = {
    {0x00, 0x00, 0x00, 0xFF, 0x00, 0x00, 0x00, 0x00},  // HS_HORIZONTAL
    {0x08, 0x08, 0x08, 0x08, 0x08, 0x08, 0x08, 0x08},  // HS_VERTICAL
    {0x80, 0x40, 0x20, 0x10, 0x08, 0x04, 0x02, 0x01},  // HS_FDIAGONAL
    {0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40, 0x80},  // HS_BDIAGONAL
    {0x08, 0x08, 0x08, 0xFF, 0x08, 0x08, 0x08, 0x08},  // HS_CROSS
    {0x81, 0x42, 0x24, 0x18, 0x18, 0x24, 0x42, 0x81},  // HS_DIAGCROSS
};

constexpr int kDash[] = {18, 6};
constexpr int kDot[] = {3, 3};
constexpr int kDashDot[] = {9, 6, 3, 6};
constexpr int kDashDotDot[] = {9, 3, 3, 3, 3, 3};

}  // namespace

Ink BrushInk(const Brush& brush, const DrawState& state) {
    Ink ink{PixelOf(brush.color)};
    if (brush.kind == Brush::Kind::Hatch) {
        ink.pattern = kHatches[brush.hatch];
        ink.dot = state.dot;
        if (state.backgroundMode == OPAQUE) ink.background = PixelOf(state.background);
    }
    if (brush.kind == Brush::Kind::Tile) {
        ink.tile = brush.tile.get();
        ink.dot = state.dot;
    }
    return ink;
}

std::span<const int> DashesOf(const Pen& pen, int dot) {
    if (pen.width > dot) return {};
    switch (pen.style) {
        case PS_DASH:
            return kDash;
        case PS_DOT:
            return kDot;
        case PS_DASHDOT:
            return kDashDot;
        case PS_DASHDOTDOT:
            return kDashDotDot;
        default:
            return {};
    }
}

DashInk::DashInk(const DrawState& state)
    : dashes_(DashesOf(state.pen, state.dot)),
      dot_(state.dot),
      ink_{PixelOf(state.pen.color)},
      gap_{PixelOf(state.background)},
      opaque_(state.backgroundMode == OPAQUE) {
    for (const int length : dashes_) period_ += length;
}

const Ink* DashInk::at(int distance) const {
    if (dashes_.empty()) return &ink_;
    distance = distance / dot_ % period_;
    bool drawn = true;
    for (const int length : dashes_) {
        if (distance < length) break;
        distance -= length;
        drawn = !drawn;
    }
    if (drawn) return &ink_;
    return opaque_ ? &gap_ : nullptr;
}

}  // namespace win32
