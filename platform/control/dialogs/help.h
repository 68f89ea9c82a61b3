// The help that the owner of a control has for the dialogs that it opens by itself.
#pragma once

#include "control/report.h"

namespace control {

// `topic`: such as "help.typeid.setsort".
void ShowHelp(HWND dialog, const zve::Object& object, zve::PropertyId topic);

}  // namespace control
