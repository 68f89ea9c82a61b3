// Dialogs and property sheets laid out from templates, message boxes, and the user's choice of a file,
// colour or printer.
#pragma once

#include "win32/resources.h"
#include "win32/types.h"
#include "win32/window.h"
