#include "control/dialogs/help.h"

namespace control {

void ShowHelp(HWND dialog, const zve::Object& object, zve::PropertyId topic) {
    const LPARAM number = object.view.number(topic);
    for (HWND owner = GetParent(dialog); owner; owner = GetParent(owner))
        if (SendMessage(owner, WM_HELP, 0, number)) return;
}

}  // namespace control
