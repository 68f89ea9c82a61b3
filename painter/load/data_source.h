// Where the rows of the open object come from, as the person changes it.
#pragma once

#include "painter/object/painter.h"

// Lets the person change the data source. Table, layout and all that refers to columns follow. False: nothing
// changed.
bool pzvEditDataSource(PZV_PAINTER& painter);
