#include "control/dialogs/help.h"

#include "control/window/control_window.h"

namespace control {

void ShowHelp(HWND window, zve::PropertyId topic) {
    const auto control = ControlWindow::of(window);
    const LPARAM number = control ? control->report.object->object.view.number(topic) : 0;
    while (window && !SendMessage(window, WM_HELP, 0, number)) window = GetParent(window);
}

}  // namespace control
