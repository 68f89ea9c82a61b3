// What commands are called on toolbars.
#pragma once

#include <QString>
#include <span>

#include "host/frame/program.h"

namespace host {

// The menu's text with its shortcut, or a name of the host's own; empty for an unknown command.
QString CommandTitle(const Document& document, unsigned command);
// The commands that a drop-down button offers; empty for any other button.
std::span<const unsigned> DropdownCommands(unsigned command);

}  // namespace host
