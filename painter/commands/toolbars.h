// Which commands the toolbars show.
#pragma once

#include <span>

#include "host/host.h"

// `bar`: KXBAR_…; empty for one that painters don't have. The companion tool shows fewer.
std::span<const WORD> pzvToolbarCommands(WPARAM bar, bool companionTool);
