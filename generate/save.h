// Bringing a painter's object into a library or file. A save is whole, or nothing happened: then the person
// was told why, and the object still counts as changed.
#pragma once

#include "painter/object/painter.h"

struct KX_LIBOBJECT;

// True when nothing is lost by going on: the object is unchanged, was saved, or the person lets the changes
// go.
bool pzvPromptSave(PZV_PAINTER& painter);
bool pzvHasChanges(const PZV_PAINTER& painter);

// Where the object came from. `ask` lets the person choose the place first, as do objects without one.
bool pzvSave(PZV_PAINTER& painter, bool ask);
bool pzvSaveToLibrary(PZV_PAINTER& painter, bool ask);
// What the program that holds the object keeps of it: with its rows, and the data of its OLE controls.
bool pzvSaveReport(PZV_PAINTER& painter, KX_LIBOBJECT& storage);
// The extension chooses the form. With `ask` an object that has a place already keeps it: the file is a copy.
bool pzvSaveToFile(PZV_PAINTER& painter, bool ask);
