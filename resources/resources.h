// What the painter's library brings along: texts, menus, accelerators, dialogs and pictures, found by number.
#pragma once

#include "win32/resources.h"

HINSTANCE zvResources();

// The engine's source of an object that comes with the program, such as the grid of a dialog: by its name, or
// by the text of the control that shows it, as in "zvo(sp_update)". Empty when there is none.
std::string_view zvBuiltInObject(std::string_view name);

// Dialogs stand with what they edit, in folders above this one. Those that others find by number make
// themselves known: const zvDialogResource kKnown{3421, kLayout};
struct zvDialogResource {
    zvDialogResource(unsigned id, const DialogTemplate& layout);
};

// The painter's menus and shortcuts stand with its commands, and make themselves known in the same way. Both
// functions answer nothing for an unknown number.
struct zvMenuResources {
    using Menus = const MenuTemplate* (*)(unsigned id);
    using Keys = std::span<const AcceleratorEntry> (*)(unsigned id);
    zvMenuResources(Menus menus, Keys keys);
};
