// Which commands the toolbars show.
#pragma once

#include <span>

#include "host/host.h"

// The commands on a toolbar (KXBAR_…), none for one that painters don't have. The companion tool shows fewer.
std::span<const WORD> pzvToolbarCommands(WPARAM bar, bool companionTool);
