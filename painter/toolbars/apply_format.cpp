// Display formats.
#include <algorithm>

#include "dialogs/columns/display_format.h"
#include "painter/editing/edit.h"
#include "painter/parts/columns.h"
#include "painter/selection/selection.h"
#include "painter/toolbars/apply.h"

zve::Type pzvShownType(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    const PZV_TABLECOLUMN* column = pzvTableColumnOf(painter, control);
    return zve::Type(column ? column->type : control.resultType);
}

bool pzvTakesFormat(const PZV_PAINTER& painter, const PZV_CONTROL& control, zve::Type type) {
    const zve::Type own = pzvShownType(painter, control);
    return own == type || (zve::isNumeric(own) && zve::isNumeric(type));
}

std::string pzvSelectedFormat(const PZV_PAINTER& painter) {
    std::optional<KX_FORMATKIND> kind;
    std::string format;
    for (const PZV_CONTROL* control : pzvSelectedControls(painter)) {
        const zve::Type type = pzvShownType(painter, *control);
        if (type == zve::Type::None) continue;
        const KX_FORMATKIND own = pzvFormatKindOf(static_cast<int>(type));
        if (kind && *kind != own) return {};
        const std::string_view said = control->value("format");
        if (!kind)
            format = said;
        else if (format != said)
            format.clear();
        kind = own;
    }
    return kind ? pzvNamedFormat(*kind, format) : std::string();
}

void pzvApplyFormat(PZV_PAINTER& painter, const std::string& format, zve::Type type) {
    std::vector<PZV_CONTROL*> controls = pzvSelectedControls(painter);
    std::erase_if(controls,
                  [&](const PZV_CONTROL* control) { return !pzvTakesFormat(painter, *control, type); });
    pzvEditControls(painter, PZVSTEP_CHANGE, controls,
                    [&](PZV_SAVEDCONTROL& control) { control.setWhereItFits("format", format); });
}
