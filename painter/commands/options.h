// The sheet of the painter's own options.
#pragma once

#include "dialogs/presentation/grid_options.h"
#include "painter/commands/command.h"

void pzvOptionsCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);

// What its first page shows and changes.
PZV_GRIDOPTIONS pzvGridOptionsOf(const PZV_PAINTER& painter);
bool pzvInvokeGridUpdate(PZV_PAINTER& painter, const PZV_GRIDOPTIONS& options);
