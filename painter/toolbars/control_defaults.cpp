#include "host/commands.h"
#include "painter/toolbars/choices.h"
#include "painter/toolbars/toolbars.h"
#include "runtime/runtime.h"

namespace {

constexpr int kButtonColors = 5;

PZV_TEXTSTYLE StyleOf(const KX_FONTDEFAULT& font) {
    return {.face = font.face,
            .charset = font.charset,
            .pitchAndFamily = font.pitchAndFamily,
            .height = font.height,
            .bold = font.weight > 400,
            .underline = font.underline,
            .italic = font.italic,
            .strikeOut = false};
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
    pzvShowControlAttributes(painter, nullptr);
}

void pzvSetKindColors(PZV_PAINTER& painter, int colorGroup, DWORD background, DWORD text) {
    kxsysSetCommandValue(painter.app, painter.documentWindow, IDM_BACKGROUND_COLOR, background);
    kxsysSetCommandValue(painter.app, painter.documentWindow, IDM_TEXT_COLOR, text);
    painter.defaults.backgroundColors.at(static_cast<std::size_t>(colorGroup)) = background;
    painter.defaults.textColors.at(static_cast<std::size_t>(colorGroup)) = text;
}

void pzvSetKindBorder(PZV_PAINTER& painter, int borderGroup, int borderStyle) {
    kxsysSetDropdownChoice(painter.app, painter.documentWindow, IDM_BORDER,
                           choices::CommandOf(choices::kBorders, borderStyle));
    if (borderGroup >= 0 && borderGroup < static_cast<int>(painter.defaults.borders.size()))
        painter.defaults.borders[static_cast<std::size_t>(borderGroup)] = borderStyle;
}
