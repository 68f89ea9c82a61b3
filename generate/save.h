// Bringing a painter's object into a library or file. A save is whole, or nothing happened: then the person
// was told why, and the object still counts as changed.
#pragma once

#include "painter/object/painter.h"

struct KX_LIBOBJECT;

// True when nothing is lost by going on: the object is unchanged, was saved, or the person lets the changes
// go.
bool pzvPromptSave(PZV_PAINTER& painter);
bool pzvHasChanges(const PZV_PAINTER& painter);

// Saves the object where it came from. With `ask`, or without such a place, the person chooses one first.
bool pzvSave(PZV_PAINTER& painter, bool ask);
bool pzvSaveToLibrary(PZV_PAINTER& painter, bool ask);
// Gives the program that holds the object what that shall keep: the object with its rows, and the data of its
// OLE controls.
bool pzvSaveReport(PZV_PAINTER& painter, KX_LIBOBJECT& storage);
// Saves the object into a file, whose extension chooses the form. With `ask` an object that has a place
// already keeps it: the file is a copy.
bool pzvSaveToFile(PZV_PAINTER& painter, bool ask);
// When the file or library entry of that name was last saved; 0 when there is none.
std::int64_t pzvStoredTime(const std::string& name, bool isFile);
