// The selected control on the host's toolbars.
#include <algorithm>
#include <optional>

#include "host/commands.h"
#include "painter/editing/rich_text_design.h"
#include "painter/parts/columns.h"
#include "painter/parts/kinds.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/choices.h"
#include "painter/toolbars/text_box.h"
#include "painter/toolbars/toolbars.h"
#include "scope/raised.h"

namespace {

constexpr int kHatched = 5;  // the last hatched brush style

void ShowText(PZV_PAINTER& painter, const std::optional<std::string>& text) {
    // What is being typed stands there already, with the cursor in it.
    if (text && kxsysTextBoxHasFocus(painter.app, painter.documentWindow) &&
        pzvTextFromBox(GetWindowText(
            kxsysGetToolbarControl(painter.app, painter.documentWindow, IDM_TOOLBAR_TEXTBOX))) == *text)
        return;
    // The text box reports also what it is given here.
    const scope::Raised writing(painter.writingTextBox);
    kxsysSetTextBox(painter.app, painter.documentWindow, pzvTextToBox(text.value_or("")), text.has_value());
}

void ShowTextStyle(PZV_PAINTER& painter) {
    constexpr int kNormal = 400;
    constexpr int kBold = 700;
    PZV_TEXTSTYLE text = pzvShownTextStyle(painter);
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
    if (text.face.empty()) return;
    // The next new control looks alike.
    if (text.alignment < 0) text.alignment = painter.text.alignment;
    painter.text = std::move(text);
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

void ShowGraphColors(PZV_PAINTER& painter, const PZV_CONTROL& graph, int colorGroup) {
    pzvSetKindColors(painter, colorGroup, static_cast<DWORD>(graph.number("backcolor")),
                     static_cast<DWORD>(graph.number("color")));
}

void ShowLineColors(PZV_PAINTER& painter, HGOB gob, int colorGroup) {
    KXDRAW_PENINFO pen;
    kxDrawGetPen(painter.surface, kxDrawGetGobPen(painter.surface, gob), &pen);
    pzvSetKindColors(painter, colorGroup, BackgroundColor(painter, gob), pen.color);
}

void ShowColors(PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const int colorGroup = pzvControlKindGroups(control.kind).color;
    if (control.kind == PZV_KIND::GRAPH)
        ShowGraphColors(painter, control, colorGroup);
    else if (control.kind == PZV_KIND::LINE)
        ShowLineColors(painter, control.gob, colorGroup);
    else if (control.takes("brush.color"))
        ShowShapeColors(painter, control.gob, colorGroup);
    else if (control.kind == PZV_KIND::COLUMN)
        ShowTextColors(painter, pzvColumnField(painter, control.gob), colorGroup);
    else if (control.takes("color"))
        ShowTextColors(painter, control.gob, colorGroup);
}

constexpr int kDesignColors = 4;

void ShowDesignColors(PZV_PAINTER& painter) {
    const HSECTION band = painter.selectedBand;
    pzvSetKindColors(painter, kDesignColors,
                     band ? kxDrawGetSectionColor(painter.surface, band) : kxDrawGetBkColor(painter.surface),
                     painter.defaults.textColors[kDesignColors]);
}

// Of the letters at the caret, and of what lies behind them.
void ShowRichTextColors(PZV_PAINTER& painter, const PZV_RICHTEXTDESIGN& richText) {
    const zve::Element& object = *painter.object->source->object.first(zve::Section::OBJECT);
    pzvSetKindColors(painter, kDesignColors, static_cast<DWORD>(object.number(richText.ground())),
                     richtext::GetLook(richText.active()).format.color);
}

void ShowSlideAbove(const PZV_PAINTER& painter, PZV_SLIDEUP slide) {
    kxsysSetDropdownChoice(painter.app, painter.documentWindow, IDM_SLIDE_ABOVE_LIST,
                           choices::CommandOf(choices::kSlidesAbove, static_cast<int>(slide)));
}

}  // namespace

void pzvShowControlAttributes(PZV_PAINTER& painter, HGOB gob) {
    const PZV_CONTROL* control = pzvControlOf(painter, gob);
    const bool isOneOfSeveral = control && control->kind == PZV_KIND::SELECTION;
    if (isOneOfSeveral) control = pzvControlOf(painter, kxDrawGetGroupFirst(painter.surface, gob));
    ShowText(painter, isOneOfSeveral || !control ? std::nullopt : pzvTextForBox(*control));
    ShowTextStyle(painter);
    if (control)
        ShowColors(painter, *control);
    else if (painter.object && painter.object->richText)
        ShowRichTextColors(painter, *painter.object->richText);
    else
        ShowDesignColors(painter);
    const int borderGroup = control ? pzvControlKindGroups(control->kind).border : -1;
    pzvSetKindBorder(painter, borderGroup, control ? control->number("border") : 0);
    ShowSlideAbove(painter, control ? control->slidesUp() : PZV_SLIDEUP::NO);
}

PZV_TEXTSTYLE pzvShownTextStyle(const PZV_PAINTER& painter) {
    constexpr int kNormalWeight = 400;
    constexpr int kNone = -1;
    const std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    const auto found = std::ranges::find_if(
        controls, [](const PZV_CONTROL* control) { return control->takes("font.face"); });
    if (found == controls.end() && painter.current) {
        PZV_TEXTSTYLE none;
        none.alignment = kNone;
        return none;
    }
    if (found == controls.end()) return painter.text;
    const PZV_CONTROL& control = **found;
    return {.face = std::string(control.value("font.face")),
            .charset = static_cast<BYTE>(control.number("font.charset")),
            .pitchAndFamily =
                static_cast<BYTE>(control.number("font.family") << 4 | control.number("font.pitch")),
            .height = control.number("font.height"),
            .bold = control.number("font.weight") > kNormalWeight,
            .underline = control.flag("font.underline"),
            .italic = control.flag("font.italic"),
            .strikeOut = control.flag("font.strikethrough"),
            .alignment = control.takes("alignment") ? control.number("alignment") : kNone};
}

PZV_TEXTSTYLE pzvTextStyleOf(const PZV_RICHTEXTDESIGN& richText) {
    constexpr int kAlignments[] = {0, 2, 1, 3};
    const richtext::Look look = richtext::GetLook(richText.active());
    return {.face = look.format.face,
            .height = -look.format.halfPoints / 2,
            .bold = look.format.bold,
            .underline = look.format.underline,
            .italic = look.format.italic,
            .strikeOut = look.format.strikeOut,
            .alignment = kAlignments[static_cast<int>(look.alignment)]};
}
