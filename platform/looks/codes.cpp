#include "looks/codes.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "engine/iterator/edit_options.h"
#include "engine/iterator/iterator.h"
#include "looks/border.h"

namespace looks {

UINT AlignmentFlags(int alignment) {
    constexpr UINT kFlags[] = {DT_LEFT, DT_RIGHT, DT_CENTER, kJustifiedText, DT_RIGHT};
    return alignment >= 0 && alignment < static_cast<int>(std::size(kFlags)) ? kFlags[alignment] : DT_LEFT;
}

UINT ButtonFlags(int horizontal, int vertical) {
    const UINT across = horizontal == 1 ? DT_LEFT : horizontal == 2 ? DT_RIGHT : DT_CENTER;
    switch (vertical) {
        case 1:
            return across | DT_SINGLELINE;
        case 2:
            return across | DT_SINGLELINE | DT_BOTTOM;
        case 3:
            return across | DT_WORDBREAK;
        default:
            return across | DT_SINGLELINE | DT_VCENTER;
    }
}

int ValidBorder(int border) {
    return border >= kNoBorder && border <= kButtonEdge ? border : kNoBorder;
}

int BorderOfObject(int border) {
    return border <= kRaised ? ValidBorder(border) : kNoBorder;
}

BackgroundLook BackgroundOf(int mode, DWORD color) {
    if (mode == TRANSPARENT || (color & COLORNUMBER_TRANSPARENT))
        return {TRANSPARENT, color | COLORNUMBER_TRANSPARENT};
    return {OPAQUE, color};
}

namespace {

constexpr int kSolidStyle = 6;
constexpr int kTransparentStyle = 7;
// Hatch codes of the styles 0 to 5.
constexpr std::array<int, 6> kHatches{HS_HORIZONTAL, HS_BDIAGONAL, HS_VERTICAL,
                                      HS_CROSS,      HS_FDIAGONAL, HS_DIAGCROSS};

}  // namespace

BrushLook BrushOf(int style, DWORD color) {
    if (style == kTransparentStyle || (color & COLORNUMBER_TRANSPARENT))
        return {true, kTransparentBrush, color | COLORNUMBER_TRANSPARENT};
    if (style >= 0 && style < static_cast<int>(kHatches.size()))
        return {true, kHatches[static_cast<std::size_t>(style)], color};
    return {false, 0, color};
}

int StyleOfBrush(const BrushLook& look) {
    const auto hatch = std::find(kHatches.begin(), kHatches.end(), look.hatch);
    const int style =
        hatch == kHatches.end() ? kTransparentStyle : static_cast<int>(hatch - kHatches.begin());
    return look.hatched ? style : kSolidStyle;
}

PenLook PenOf(int style, int pixels, DWORD color) {
    return {style >= PS_SOLID && style <= PS_INSIDEFRAME ? style : PS_SOLID, std::max(1, pixels),
            color & 0x7FFFFFFF};
}

BYTE PitchAndFamily(int pitch, int family) {
    return static_cast<BYTE>((pitch == 1 || pitch == 2 ? pitch : 0) |
                             (family >= 1 && family <= 5 ? family << 4 : 0));
}

namespace {

int DropDownBorder(bool shown, bool editable) {
    return shown ? kDropDownWithoutButton : editable ? kWideDropDown : kDropDown;
}

}  // namespace

int BorderOfStyle(std::uint32_t style) {
    if (style & kDropDownListStyle && style & zve::LIST_AS_BORDER)
        return DropDownBorder(style & zve::LIST_ALWAYS_SHOWN, style & zve::LIST_EDITABLE);
    if (style & kEditMaskStyle && style & zve::MASK_SPINS) return kSpinButtons;
    if (style & kDropDownChildStyle && style & zve::CHILD_AS_BORDER)
        return DropDownBorder(style & zve::CHILD_ALWAYS_SHOWN, style & zve::CHILD_EDITABLE);
    return kNoBorder;
}

BoxStyle BoxOfStyle(std::uint32_t style) {
    const bool radio = style & kRadioButtonsStyle;
    const std::uint32_t sunken = radio ? std::uint32_t{zve::RADIO_SUNKEN} : zve::CHECK_BOX_SUNKEN;
    const std::uint32_t scaled = radio ? std::uint32_t{zve::RADIO_SCALED} : zve::CHECK_BOX_SCALED;
    return style & sunken ? kSunkenBox : style & scaled ? kFlatBox : kPlainBox;
}

bool HasTextOnLeft(std::uint32_t style) {
    return (style & kCheckBoxStyle && style & zve::CHECK_BOX_LEFT_TEXT) ||
           (style & kRadioButtonsStyle && style & zve::RADIO_LEFT_TEXT);
}

}  // namespace looks
