// Which commands the toolbars show, and how the status bar is divided.
#pragma once

#include <span>

#include "host/host.h"

// `bar`: KXBAR_…; empty for one that painters don't have.
std::span<const WORD> pzvToolbarCommands(WPARAM bar, bool companionTool);
PZV_STATUSLAYOUT pzvStatusLayout(int width);
