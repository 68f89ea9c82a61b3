// Controls on the clipboard. This program pastes its own from memory; others read their source text.
#pragma once

#include "painter/object/compiled.h"
#include "painter/object/painter.h"

bool pzvCanPasteControls();
// Copies the selected controls. False without a selection; what was copied before then stays.
bool pzvCopyControls(const PZV_PAINTER& painter);
// The same, and deletes them. What names them lost its meaning until they are pasted again.
void pzvCutControls(PZV_PAINTER& painter);
// Adds the copied controls and selects them, as one undo step. The person is told of what couldn't be pasted.
void pzvPasteControls(PZV_PAINTER& painter);
// What an OLE control can take: the object that a copied one holds, or else the copied controls as an object
// of their own. Neither when there is nothing of the kind.
struct PZV_COPIEDOBJECT {
    std::shared_ptr<const std::string> held;
    PZV_COMPILED object;
};
PZV_COPIEDOBJECT pzvCopiedObject(const PZV_PAINTER& painter);
// The painter's controls are about to make room for another object's, into which those copied can be pasted.
void pzvDetachCopiedControls(const PZV_PAINTER& painter);
// Forgets what was copied from this painter, which is about to go.
void pzvReleaseControlClipboard(const PZV_PAINTER& painter);
