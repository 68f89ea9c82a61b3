// The window layer's one face: windows, messages, drawing, controls, dialogs, menus and the user's
// settings. Callers include this header and know nothing of what stands behind it.
#pragma once

#include "win32/choosers.h"
#include "win32/controls.h"
#include "win32/dialogs.h"
#include "win32/gdi.h"
#include "win32/menus.h"
#include "win32/printing.h"
#include "win32/resources.h"
#include "win32/system.h"
#include "win32/types.h"
#include "win32/whole_file.h"
#include "win32/window.h"
