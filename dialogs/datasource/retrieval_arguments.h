// The dialog that asks for what a retrieval depends on.
#pragma once

#include "engine/format/value.h"
#include "painter/object/painter.h"

// In the order of the object's retrieval arguments.
struct PZV_ENTEREDARGUMENTS {
    std::vector<std::string> texts;  // offered again the next time
    std::vector<zve::Value> values;
};

// False, and nothing changed, when the person cancelled.
bool pzvArgumentsDialog(const PZV_PAINTER& painter, HWND owner, const PZV_ARGLIST& arguments,
                        PZV_ENTEREDARGUMENTS& entered);
