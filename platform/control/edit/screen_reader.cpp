// What screen readers hear of the current cell.
#include "control/edit/editing.h"
#include "control/window/control_window.h"
#include "win32/accessible.h"

namespace control {

// A drawn check box has no widget that a screen reader could ask.
void Editing::tellReaders() const {
    const Item* current = item();
    if (editor_ || !current || !(current->editStyle & (kCheckBoxStyle | kRadioButtonsStyle)) ||
        !current->codes)
        return SetAccessibleText(control_.window, {}, {});
    const auto [row, column] = cell();
    const CellKind kind = CellKindOf(control_.report, *current, {});
    SetAccessibleText(control_.window, kind.name, kind.textOf(control_.report.rows->value(row, column)));
}

}  // namespace control
