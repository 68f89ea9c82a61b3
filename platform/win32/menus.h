// Menus and accelerators.
#pragma once

#include "win32/resources.h"
#include "win32/types.h"
