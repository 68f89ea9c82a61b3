// Fonts and alignment.
#include <algorithm>
#include <cstdlib>

#include "painter/editing/change_text.h"
#include "painter/editing/edit.h"
#include "painter/editing/rich_text_design.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/choices.h"
#include "painter/toolbars/toolbars.h"

namespace {

// The chosen parts of what the toolbar shows. Buttons report only that they were pressed.
void Take(PZV_TEXTSTYLE& style, const KXTEXTSTYLE& chosen, int usualHeight) {
    if (chosen.changed & KXSTYLE_FACE) {
        style.face = chosen.face;
        style.pitchAndFamily = chosen.pitchAndFamily;
    }
    if (chosen.changed & KXSTYLE_SIZE) style.height = chosen.height ? chosen.height : usualHeight;
    if (chosen.changed & KXSTYLE_BOLD) style.bold = !style.bold;
    if (chosen.changed & KXSTYLE_ITALIC) style.italic = !style.italic;
    if (chosen.changed & KXSTYLE_STRIKEOUT) style.strikeOut = !style.strikeOut;
    if (chosen.changed & KXSTYLE_UNDERLINE) style.underline = !style.underline;
}

void SetFont(PZV_SAVEDCONTROL& control, const PZV_TEXTSTYLE& style, unsigned parts) {
    // The control may know more of its face than a name that is typed.
    if (control.record.value("font.face") == style.face) parts &= ~KXSTYLE_FACE;
    const auto set = [&](unsigned part, zve::PropertyId property, int value) {
        if (parts & part) control.set(property, std::to_string(value));
    };
    if (parts & KXSTYLE_FACE) control.set("font.face", style.face);
    set(KXSTYLE_FACE, "font.pitch", style.pitchAndFamily & 0x0F);
    set(KXSTYLE_FACE, "font.family", style.pitchAndFamily >> 4);
    set(KXSTYLE_SIZE, "font.height", style.height);
    set(KXSTYLE_BOLD, "font.weight", style.bold ? 700 : 400);
    set(KXSTYLE_ITALIC, "font.italic", style.italic);
    set(KXSTYLE_STRIKEOUT, "font.strikethrough", style.strikeOut);
    set(KXSTYLE_UNDERLINE, "font.underline", style.underline);
}

void SetFont(PZV_RICHTEXTDESIGN& richText, const PZV_TEXTSTYLE& style, unsigned parts) {
    constexpr struct {
        unsigned part;
        bool PZV_TEXTSTYLE::*isOn;
        unsigned bit;
    } kStyles[] = {{KXSTYLE_BOLD, &PZV_TEXTSTYLE::bold, RTCS_BOLD},
                   {KXSTYLE_ITALIC, &PZV_TEXTSTYLE::italic, RTCS_ITALIC},
                   {KXSTYLE_STRIKEOUT, &PZV_TEXTSTYLE::strikeOut, RTCS_STRIKEOUT},
                   {KXSTYLE_UNDERLINE, &PZV_TEXTSTYLE::underline, RTCS_UNDERLINE}};
    constexpr WPARAM kKeepsStyle = 255;
    constexpr LPARAM kKeepsSize = -1;
    unsigned on = 0, changed = 0;
    for (const auto& [part, isOn, bit] : kStyles) {
        if (!(parts & part)) continue;
        changed |= bit;
        if (style.*isOn) on |= bit;
    }
    if (parts & KXSTYLE_FACE)
        richText.send(RTCM_SETFACENAME, 0, reinterpret_cast<LPARAM>(style.face.c_str()));
    if (changed || parts & KXSTYLE_SIZE)
        richText.send(RTCM_SETCHARFORMAT, changed ? MAKEWPARAM(on, changed) : kKeepsStyle,
                      parts & KXSTYLE_SIZE ? std::abs(style.height) : kKeepsSize);
    SetFocus(richText.active());
}

}  // namespace

void pzvApplyTextStyle(PZV_PAINTER& painter, const KXTEXTSTYLE& chosen) {
    PZV_TEXTSTYLE style = pzvShownTextStyle(painter);
    Take(style, chosen, kxDrawGetPYtoLY(painter.surface, painter.characterHeight));
    if (!painter.current) painter.text = style;
    if (painter.object && painter.object->richText)
        return SetFont(*painter.object->richText, style, chosen.changed);
    std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    std::erase_if(controls, [](const PZV_CONTROL* control) { return !control->takes("font.face"); });
    pzvEdit(painter, PZVSTEP_CHANGE, pzvTargetsOf(controls), [&] {
        for (const PZV_CONTROL* control : controls) {
            PZV_SAVEDCONTROL changed = pzvSaveControl(painter, *control);
            SetFont(changed, style, chosen.changed);
            if (changed.record.source == control->source) continue;
            pzvPlaceControl(painter, changed);
            pzvFitToText(painter, *control);
        }
    });
}

void pzvApplyAlignment(PZV_PAINTER& painter, unsigned command) {
    const int alignment = choices::ValueOf(choices::kAlignments, command).value_or(0);
    if (!painter.current) painter.text.alignment = alignment;
    if (painter.object && painter.object->richText) {
        using enum richtext::Alignment;
        constexpr richtext::Alignment kAlignments[] = {Left, Right, Center, Justified};
        painter.object->richText->send(RTCM_SETALIGNMENT,
                                       static_cast<WPARAM>(kAlignments[std::clamp(alignment, 0, 3)]));
        return;
    }
    pzvEditControls(painter, PZVSTEP_CHANGE, pzvSelectedControls(painter), [&](PZV_SAVEDCONTROL& control) {
        control.setWhereItFits("alignment", std::to_string(alignment));
    });
}
