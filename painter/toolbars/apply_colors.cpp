// The two colours of the toolbar.
#include "painter/editing/edit.h"
#include "painter/editing/rich_text_design.h"
#include "painter/parts/design.h"
#include "painter/parts/kinds.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "runtime/runtime.h"

namespace {

constexpr int kTransparentBrush = 7;
constexpr int kSolidBrush = 6;

bool IsTransparent(DWORD color) {
    return color & COLORNUMBER_TRANSPARENT;
}

void SetNumber(PZV_SAVEDCONTROL& control, zve::PropertyId property, DWORD number) {
    control.setWhereItFits(property, std::to_string(number));
}

void SetBackground(PZV_SAVEDCONTROL& control, DWORD color) {
    SetNumber(control, "background.color", color);
    const int mode = pzvBackgroundMode(color, control.record.expression("background.color"));
    control.setWhereItFits("background.mode", std::to_string(mode));
}

// A line that isn't to be seen has a style of its own.
void SetPen(PZV_SAVEDCONTROL& control, DWORD color) {
    constexpr int kNoLine = 5;
    SetNumber(control, "pen.color", color);
    if (IsTransparent(color))
        SetNumber(control, "pen.style", kNoLine);
    else if (control.record.number("pen.style") == kNoLine)
        SetNumber(control, "pen.style", 0);
}

// Hatches are drawn in the outline's colour on the inside's.
void SetShapeColor(PZV_SAVEDCONTROL& shape, PZV_COLOR which, DWORD color) {
    const bool isHatched = shape.record.number("brush.hatch") < kSolidBrush;
    if (which == PZV_COLOR::BACKGROUND) {
        SetPen(shape, color);
        if (isHatched) SetNumber(shape, "brush.color", color);
    } else if (isHatched) {
        SetBackground(shape, color);
    } else {
        SetNumber(shape, "brush.color", color);
        SetNumber(shape, "brush.hatch", IsTransparent(color) ? kTransparentBrush : kSolidBrush);
    }
}

void SetColor(PZV_SAVEDCONTROL& control, PZV_COLOR which, DWORD color) {
    const bool isBackground = which == PZV_COLOR::BACKGROUND;
    if (control.record.takes("brush.color"))
        SetShapeColor(control, which, color);
    else if (control.record.kind == PZV_KIND::GRAPH)
        SetNumber(control, isBackground ? zve::PropertyId("backcolor") : zve::PropertyId("color"), color);
    else if (isBackground)
        SetBackground(control, color);
    else if (control.record.kind == PZV_KIND::LINE)
        SetPen(control, color);
    else if (!IsTransparent(color))  // a text that can't be seen is of no use
        SetNumber(control, "color", color);
}

void SetDesignColor(PZV_PAINTER& painter, DWORD color) {
    // Nothing lies behind the layout.
    const DWORD ground = IsTransparent(color) ? COLORNUMBER_WINDOW : color;
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        if (painter.selectedBand)
            pzvSetBandColor(painter, painter.selectedBand, object, color);
        else
            object.need(zve::Section::OBJECT).set("color", std::to_string(ground));
    });
}

void SetRichTextColor(PZV_PAINTER& painter, PZV_COLOR which, DWORD color) {
    PZV_RICHTEXTDESIGN& richText = *painter.object->richText;
    if (which == PZV_COLOR::TEXT) {
        richtext::SetTextColor(richText.active(), kxvmColorTranslate(color));
        return richText.take();
    }
    pzvEditDesign(painter, PZVSTEP_CHANGE, [&](zve::Object& object) {
        object.need(zve::Section::OBJECT).set(richText.ground(), std::to_string(color));
    });
}

// The inside keeps its colour.
void SetHatch(PZV_SAVEDCONTROL& shape, int hatch) {
    const bool wasHatched = shape.record.number("brush.hatch") < kSolidBrush;
    const auto inside = static_cast<DWORD>(shape.record.number(
        wasHatched ? zve::PropertyId("background.color") : zve::PropertyId("brush.color")));
    SetNumber(shape, "brush.hatch", static_cast<DWORD>(hatch));
    SetShapeColor(shape, PZV_COLOR::TEXT, inside);
    if (hatch < kSolidBrush)
        SetNumber(shape, "brush.color", static_cast<DWORD>(shape.record.number("pen.color")));
}

}  // namespace

void pzvApplyFillPattern(PZV_PAINTER& painter, int hatch) {
    std::vector<PZV_CONTROL*> shapes = pzvSelectedControls(painter);
    std::erase_if(shapes, [](const PZV_CONTROL* control) { return !control->takes("brush.hatch"); });
    pzvEditControls(painter, PZVSTEP_CHANGE, shapes,
                    [&](PZV_SAVEDCONTROL& shape) { SetHatch(shape, hatch); });
}

void pzvApplyColour(PZV_PAINTER& painter, PZV_COLOR which, DWORD color) {
    if (painter.object && painter.object->richText) return SetRichTextColor(painter, which, color);
    std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    auto& defaults =
        which == PZV_COLOR::TEXT ? painter.defaults.textColors : painter.defaults.backgroundColors;
    for (const PZV_CONTROL* control : controls)
        defaults.at(static_cast<std::size_t>(pzvControlKindGroups(control->kind).color)) = color;
    if (controls.empty() && which == PZV_COLOR::TEXT) defaults.fill(color);

    std::erase_if(controls, [](const PZV_CONTROL* control) {
        return !control->takes("background.color") && control->kind != PZV_KIND::GRAPH;
    });
    if (!controls.empty())
        pzvEditControls(painter, PZVSTEP_CHANGE, controls,
                        [&](PZV_SAVEDCONTROL& control) { SetColor(control, which, color); });
    else if (which == PZV_COLOR::BACKGROUND)
        SetDesignColor(painter, color);
}
