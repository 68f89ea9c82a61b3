// Bringing a painter's object into a library or file.
#pragma once

#include "painter/object/painter.h"

// True when nothing is lost by going on: the object is unchanged, was saved, or the person lets the changes
// go.
bool pzvPromptSave(PZV_PAINTER& painter);
bool pzvHasChanges(const PZV_PAINTER& painter);

// Each answers false when nothing was saved. `ask` lets the person choose the place first.
bool pzvSaveToLibrary(PZV_PAINTER& painter, bool ask);
bool pzvSaveToFile(PZV_PAINTER& painter, bool ask);
