// The sheet of the painter's own options.
#pragma once

#include "painter/commands/command.h"

void pzvOptionsCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
