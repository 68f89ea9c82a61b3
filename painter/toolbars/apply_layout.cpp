// Borders and options of the layout.
#include <algorithm>

#include "painter/editing/edit.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/choices.h"

namespace {

void SetOfSelection(PZV_PAINTER& painter, zve::PropertyId property, const std::string& value) {
    pzvEditControls(painter, PZVSTEP_CHANGE, pzvSelectedControls(painter),
                    [&](PZV_SAVEDCONTROL& control) { control.setWhereItFits(property, value); });
}

}  // namespace

void pzvSetBorder(PZV_PAINTER& painter, unsigned command) {
    constexpr int kResizeBorder = 3;
    const std::optional<int> border = choices::ValueOf(choices::kBorders, command);
    if (!border) return;
    pzvEditControls(painter, PZVSTEP_CHANGE, pzvSelectedControls(painter), [&](PZV_SAVEDCONTROL& control) {
        if (!control.record.takes("border")) return;
        control.setWhereItFits("border", std::to_string(*border));
        if (*border == kResizeBorder) control.setWhereItFits("resizeable", "1");
    });
}

void pzvSetSlideAbove(PZV_PAINTER& painter, unsigned command) {
    constexpr const char* kValues[] = {"no", "allabove", "directlyabove"};
    if (const std::optional<int> slide = choices::ValueOf(choices::kSlidesAbove, command))
        SetOfSelection(painter, "slideup", kValues[*slide]);
}

bool pzvHasLayoutOption(const PZV_PAINTER& painter, const PZV_LAYOUTOPTION& option) {
    std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    std::erase_if(controls, [&](const PZV_CONTROL* control) { return !control->takes(option.property); });
    return !controls.empty() && std::ranges::all_of(controls, [&](const PZV_CONTROL* control) {
        return control->flag(option.property);
    });
}

void pzvToggleLayoutOption(PZV_PAINTER& painter, const PZV_LAYOUTOPTION& option) {
    SetOfSelection(painter, option.property, pzvHasLayoutOption(painter, option) ? option.off : option.on);
}
