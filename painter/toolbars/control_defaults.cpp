#include <algorithm>

#include "painter/toolbars/toolbars.h"
#include "runtime/runtime.h"

namespace {

constexpr unsigned kAlignLeft = 1092;
constexpr unsigned kBorders[] = {1760, 1766, 1764, 1772, 1762, 1770, 1768};  // by border style
constexpr unsigned kBorderList = 728;
constexpr unsigned kSlideAboveList = 734;
constexpr unsigned kBackgroundColor = 700;
constexpr unsigned kTextColor = 702;
constexpr unsigned kNoSlideAbove = 1812;
constexpr int kButtonColors = 5;

PZV_TEXTSTYLE StyleOf(const KX_FONTDEFAULT& font) {
    return {.face = font.face,
            .charset = font.charset,
            .pitchAndFamily = font.pitchAndFamily,
            .height = font.height,
            .bold = font.weight > 400,
            .underline = font.underline,
            .italic = font.italic,
            .strikeOut = false,
            .alignment = kAlignLeft};
}

}  // namespace

void pzvResetNewControlDefaults(PZV_PAINTER& painter) {
    if (!painter.app->newControlDefaults) return;
    const KX_NEWCONTROLDEFAULTS& host = *painter.app->newControlDefaults;
    painter.defaults = {};
    painter.defaults.textColors.fill(host.textColor);
    painter.defaults.backgroundColors.fill(host.backgroundColor);
    painter.defaults.backgroundColors[kButtonColors] = COLORNUMBER_BTNFACE;
    painter.text = StyleOf(host.text);
    painter.border = kBorders[0];
    painter.slideAbove = kNoSlideAbove;

    pzvShowTextStyle(painter);
    pzvShowBorderChoice(painter);
    pzvShowSlideAbove(painter);
    kxsysSetTextBox(painter.app, painter.documentWindow, "", false);
}

void pzvShowTextStyle(const PZV_PAINTER& painter) {
    constexpr int kNormal = 400;
    constexpr int kBold = 700;
    const PZV_TEXTSTYLE& text = painter.text;
    LOGFONT shown;
    shown.lfHeight = text.height > 0 ? kxDrawGetLYtoPY(painter.surface, text.height) : text.height;
    shown.lfWeight = text.bold ? kBold : kNormal;
    shown.lfItalic = text.italic;
    shown.lfUnderline = text.underline;
    shown.lfStrikeOut = text.strikeOut;
    shown.lfCharSet = text.charset;
    shown.lfPitchAndFamily = text.pitchAndFamily;
    shown.lfFaceName = text.face;
    kxsysSetTextStyle(painter.app, painter.documentWindow, shown);
}

void pzvShowBorderChoice(const PZV_PAINTER& painter) {
    kxsysSetDropdownChoice(painter.app, painter.documentWindow, kBorderList, painter.border);
}

void pzvShowSlideAbove(const PZV_PAINTER& painter) {
    kxsysSetDropdownChoice(painter.app, painter.documentWindow, kSlideAboveList, painter.slideAbove);
}

void pzvSetBorderChoice(PZV_PAINTER& painter, int borderStyle) {
    const bool known = borderStyle >= 0 && borderStyle < static_cast<int>(std::size(kBorders));
    painter.border = kBorders[known ? borderStyle : 0];
}

void pzvSetKindColors(PZV_PAINTER& painter, int colorGroup, DWORD background, DWORD text) {
    kxsysSetCommandValue(painter.app, painter.documentWindow, kBackgroundColor, background);
    kxsysSetCommandValue(painter.app, painter.documentWindow, kTextColor, text);
    painter.defaults.backgroundColors.at(static_cast<std::size_t>(colorGroup)) = background;
    painter.defaults.textColors.at(static_cast<std::size_t>(colorGroup)) = text;
}

void pzvSetKindBorder(PZV_PAINTER& painter, int borderGroup, int borderStyle) {
    pzvSetBorderChoice(painter, borderStyle);
    pzvShowBorderChoice(painter);
    if (borderGroup >= 0 && borderGroup < static_cast<int>(painter.defaults.borders.size()))
        painter.defaults.borders[static_cast<std::size_t>(borderGroup)] = borderStyle;
}
