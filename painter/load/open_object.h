// Loads an object into the painter: all that it knew of the one before is gone, with its undo steps.
#pragma once

#include <map>

#include "painter/parts/design.h"

// Each answers false, with the old object still there, when the new one can't be had; the engine's last error
// or a message tells why.
bool pzvOpenLibraryEntry(PZV_PAINTER& painter, const std::string& qualifiedName);
bool pzvOpenFile(PZV_PAINTER& painter, const std::string& path);  // a source file, or a report with its data

enum class PZV_ORIGIN {
    EDITED,    // a changed form of the object that was there; nobody is told
    CREATED,   // a new object
    EMBEDDED,  // out of a container
};
// The object stays the caller's.
void pzvOpenCompiled(PZV_PAINTER& painter, const ZVE_OBJECT* object, PZV_ORIGIN origin);

// Puts a changed form of the object in its place, as one undo step. Controls that keep their names stay the
// same.
void pzvReplaceDesign(PZV_PAINTER& painter, const ZVE_OBJECT& object);

// Reads and compiles a library's entry. Null after a message when the library can't be opened, or when the
// engine refuses the entry.
PZV_COMPILED pzvLoadLibraryEntry(const PZV_PAINTER& painter, const std::string& qualifiedName);
// Controls that were on the surface before, by their names.
using PZV_FORMERCONTROLS = std::map<std::string, PZV_CONTROL>;
// Only reads the object into a painter whose surface is empty.
void pzvLoadObject(PZV_PAINTER& painter, const ZVE_OBJECT* object, PZV_FORMERCONTROLS former = {});
