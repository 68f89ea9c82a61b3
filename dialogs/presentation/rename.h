// The dialog that gives something a new name.
#pragma once

#include "painter/object/names.h"

// The numbers of its controls.
namespace renaming {
enum Id { kName = 110, kHelp };
}  // namespace renaming

// Asks for a name that none of the table's entries and no column has. False, and nothing changed, when the
// person kept the old one.
bool pzvRenameDialog(const PZV_PAINTER& painter, std::string& name, HWND owner, const PZV_NAMETABLE& names);
