// The dialog in which people say which rows are saved with the definition.
#pragma once

#include "painter/object/painter.h"

// False: nothing changed.
bool pzvRetainedDataDialog(PZV_PAINTER& painter);
