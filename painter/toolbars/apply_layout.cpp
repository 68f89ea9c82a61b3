// Borders, options of the layout and display formats.
#include <algorithm>

#include "painter/editing/edit.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"
#include "painter/toolbars/choices.h"

namespace {

void SetOfSelection(PZV_PAINTER& painter, zve::PropertyId property, const std::string& value) {
    pzvEditControls(painter, PZVSTEP_CHANGE, pzvSelectedControls(painter),
                    [&](PZV_SAVEDCONTROL& control) { control.setWhereItFits(property, value); });
}

bool IsNumeric(int type) {
    constexpr int kNumericTypes[] = {2, 10, 11, 12, 13};
    return std::ranges::find(kNumericTypes, type) != std::end(kNumericTypes);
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

bool pzvTakesFormat(const PZV_PAINTER& painter, const PZV_CONTROL& control, int type) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, control);
    const int own = column ? column->type : control.resultType;
    return own == type || (IsNumeric(own) && IsNumeric(type));
}

void pzvApplyFormat(PZV_PAINTER& painter, const std::string& format, int type) {
    std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    std::erase_if(controls,
                  [&](const PZV_CONTROL* control) { return !pzvTakesFormat(painter, *control, type); });
    pzvEditControls(painter, PZVSTEP_CHANGE, controls,
                    [&](PZV_SAVEDCONTROL& control) { control.setWhereItFits("format", format); });
}
