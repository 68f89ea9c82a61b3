// What screen readers hear of the current cell.
#include <algorithm>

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
    const int code = current->codes->find(control_.report.rows->value(row, column));
    constexpr std::string_view kStates[] = {"checked", "not checked", "neither"};
    const bool isBox = current->editStyle & kCheckBoxStyle;
    const std::string state = code < 0 ? std::string()
                              : isBox  ? std::string(kStates[std::min(code, 2)])
                                       : current->codes->entries()[static_cast<std::size_t>(code)].display;
    SetAccessibleText(control_.window, LabelOf(control_.report.object->object, current->name), state);
}

}  // namespace control
