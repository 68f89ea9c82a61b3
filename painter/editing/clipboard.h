// Controls on the clipboard. This program pastes its own from memory; others read their source text.
#pragma once

#include "painter/object/painter.h"

bool pzvCanPasteControls();
// False without a selection; what was copied before then stays.
bool pzvCopyControls(const PZV_PAINTER& painter);
// One step, which selects the new controls. The person is told of what couldn't be pasted.
void pzvPasteControls(PZV_PAINTER& painter);
// What was copied from the painter goes with it.
void pzvReleaseControlClipboard(const PZV_PAINTER& painter);
