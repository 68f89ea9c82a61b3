// The selected control on the host's toolbars.
#include "engine/graph/graph.h"
#include "painter/parts/columns.h"
#include "painter/parts/kinds.h"
#include "painter/toolbars/text_box.h"
#include "painter/toolbars/toolbars.h"
#include "surface/objects.h"

namespace {

constexpr int kHatched = 5;  // the last hatched brush style

bool HasText(PZV_KIND kind) {
    return kind == PZV_KIND::TEXT || kind == PZV_KIND::GRAPH || kind == PZV_KIND::BUTTON ||
           kind == PZV_KIND::GROUPBOX;
}

void ShowText(PZV_PAINTER& painter, std::string_view text, bool enabled) {
    // The text box reports also what it is given here.
    painter.writingTextBox = true;
    kxsysSetTextBox(painter.app, painter.documentWindow, text, enabled);
    painter.writingTextBox = false;
}

DWORD BackgroundColor(const PZV_PAINTER& painter, HGOB gob) {
    KXDRAW_BKINFO background;
    kxDrawGetBk(painter.surface, kxDrawGetGobBk(painter.surface, gob), &background);
    return background.color;
}

void ShowTextColors(PZV_PAINTER& painter, HGOB gob, int colorGroup) {
    pzvSetKindColors(painter, colorGroup, BackgroundColor(painter, gob),
                     kxDrawGetTextColor(painter.surface, gob));
}

void ShowShapeColors(PZV_PAINTER& painter, HGOB gob, int colorGroup) {
    const HWND surface = painter.surface;
    KXDRAW_PENINFO pen;
    KXDRAW_BRUSHINFO brush;
    kxDrawGetPen(surface, kxDrawGetGobPen(surface, gob), &pen);
    kxDrawGetBrush(surface, kxDrawGetGobBrush(surface, gob), &brush);
    pzvSetKindColors(painter, colorGroup, pen.color,
                     brush.style <= kHatched ? BackgroundColor(painter, gob) : brush.color);
}

void ShowGraph(PZV_PAINTER& painter, HGOB gob) {
    const ZVE_GRAPH* graph = kxDrawGraphGetHandle(painter.surface, gob);
    if (!graph) return;
    ShowText(painter, pzvTextToBox(graph->title), true);
    pzvSetKindColors(painter, 0, graph->backColor, graph->color);
}

void ShowLineColors(PZV_PAINTER& painter, HGOB gob, int colorGroup) {
    KXDRAW_PENINFO pen;
    kxDrawGetPen(painter.surface, kxDrawGetGobPen(painter.surface, gob), &pen);
    pzvSetKindColors(painter, colorGroup, BackgroundColor(painter, gob), pen.color);
}

void TakeAlignment(PZV_PAINTER& painter, int alignment) {
    constexpr unsigned kCommands[] = {1092, 1096, 1094, 1098};
    const bool known = alignment >= 0 && alignment < static_cast<int>(std::size(kCommands));
    painter.text.alignment = kCommands[known ? alignment : 0];
}

// Text, font, colours and alignment, as far as the control has them.
void ShowLook(PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const HGOB gob = control.gob;
    const int colorGroup = pzvControlKindGroups(control.kind).color;
    switch (control.kind) {
        case PZV_KIND::GRAPH:
            ShowGraph(painter, gob);
            break;
        case PZV_KIND::TEXT:
        case PZV_KIND::BUTTON:
        case PZV_KIND::GROUPBOX:
            ShowText(painter, pzvTextToBox(kxDrawGetText(painter.surface, gob)), true);
            pzvTakeTextFont(painter, gob);
            TakeAlignment(painter, kxDrawGetTextAlign(painter.surface, gob));
            ShowTextColors(painter, gob, colorGroup);
            break;
        case PZV_KIND::COLUMN: {
            const HGOB field = pzvColumnField(painter, gob);
            pzvTakeTextFont(painter, field);
            TakeAlignment(painter, control.number("alignment"));
            ShowTextColors(painter, field, colorGroup);
            break;
        }
        case PZV_KIND::COMPUTE:
            pzvTakeTextFont(painter, gob);
            TakeAlignment(painter, control.number("alignment"));
            ShowTextColors(painter, gob, colorGroup);
            break;
        case PZV_KIND::RECTANGLE:
        case PZV_KIND::ELLIPSE:
        case PZV_KIND::ROUNDRECTANGLE:
            ShowShapeColors(painter, gob, colorGroup);
            break;
        case PZV_KIND::LINE:
            ShowLineColors(painter, gob, colorGroup);
            break;
        default:
            break;
    }
}

void ShowLayout(PZV_PAINTER& painter, const PZV_CONTROL& control) {
    constexpr unsigned kAllAbove = 1804;
    constexpr unsigned kDirectlyAbove = 1806;
    constexpr unsigned kNotAbove = 1812;
    painter.defaults.newspaperColumn = control.flag("hidesnaked");
    painter.defaults.slideLeft = control.flag("slideleft");
    painter.defaults.autosizeHeight = control.flag("height.autosize");
    painter.slideAbove = control.slidesUp() == PZV_SLIDEUP::ALLABOVE        ? kAllAbove
                         : control.slidesUp() == PZV_SLIDEUP::DIRECTLYABOVE ? kDirectlyAbove
                                                                            : kNotAbove;
    pzvShowSlideAbove(painter);
}

BYTE PitchAndFamily(const KXDRAW_FONTINFO& font) {
    return static_cast<BYTE>(font.family << 4 | font.pitch);
}

}  // namespace

void pzvShowControlAttributes(PZV_PAINTER& painter, HGOB gob) {
    const PZV_CONTROL* control = pzvControlOf(painter, gob);
    if (!control || !HasText(control->kind)) ShowText(painter, "", false);
    if (!control || control->kind == PZV_KIND::SELECTION) return;
    ShowLook(painter, *control);
    const int border = control->kind == PZV_KIND::COLUMN ? control->number("border")
                                                         : kxDrawGetTextAccent(painter.surface, gob);
    if (border >= 0) pzvSetKindBorder(painter, pzvControlKindGroups(control->kind).border, border);
    ShowLayout(painter, *control);
}

void pzvTakeTextFont(PZV_PAINTER& painter, HGOB gob) {
    constexpr int kNormalWeight = 400;
    const HATTR attribute = kxDrawGetTextFont(painter.surface, gob);
    if (attribute == ATTR_NONE) return;
    KXDRAW_FONTINFO font;
    kxDrawGetFont(painter.surface, attribute, &font);
    painter.text = {.face = font.face,
                    .charset = font.charSet,
                    .pitchAndFamily = PitchAndFamily(font),
                    .height = font.height,
                    .bold = font.weight > kNormalWeight,
                    .underline = font.underline != 0,
                    .italic = font.italic != 0,
                    .strikeOut = font.strikeOut != 0,
                    .alignment = painter.text.alignment};
    pzvShowTextStyle(painter);
}
