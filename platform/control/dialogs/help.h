// The help that the owner of a control has for the dialogs that it opens by itself.
#pragma once

#include "engine/object/model.h"
#include "win32/win32.h"

namespace control {

constexpr DialogControl kHelpButton = dialog::button(99, "&Help");

// `topic`: the property by which the control's owner numbered the dialog, such as "help.typeid.setsort".
void ShowHelp(HWND control, zve::PropertyId topic);

}  // namespace control
