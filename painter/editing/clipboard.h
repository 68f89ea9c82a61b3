// Controls on the clipboard. This program pastes its own from memory; others read their source text.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

bool pzvCanPasteControls();
// False without a selection; what was copied before then stays.
bool pzvCopyControls(const PZV_PAINTER& painter);
// One step, which selects the new controls. The person is told of what couldn't be pasted.
void pzvPasteControls(PZV_PAINTER& painter);
// What an OLE control can take: the object that a copied one holds, or else the copied controls as an object
// of their own. Neither when there is nothing of the kind.
struct PZV_COPIEDOBJECT {
    std::shared_ptr<const std::string> held;
    PZV_COMPILED object;
};
PZV_COPIEDOBJECT pzvCopiedObject(const PZV_PAINTER& painter);
// What was copied from the painter goes with it.
void pzvReleaseControlClipboard(const PZV_PAINTER& painter);
