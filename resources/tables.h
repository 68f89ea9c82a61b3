// The tables behind zvResources, one file each. Each function answers null, or nothing, for an unknown
// number.
#pragma once

#include "win32/win32.h"

std::string_view ResourceText(unsigned id);
const MenuTemplate* ResourceMenu(unsigned id);
// Of the window in which objects run (run_menus.cpp).
const MenuTemplate* ResourceRunMenu(unsigned id);
std::span<const AcceleratorEntry> ResourceRunKeys(unsigned id);
