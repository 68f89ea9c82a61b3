// What the painter's library brings along: texts, menus, accelerators, dialogs and pictures, found by number.
#pragma once

#include "win32/resources.h"

HINSTANCE zvResources();
