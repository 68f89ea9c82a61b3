// Objects in libraries. Nested reports and drop-down objects are found there, compiled or, where that is out
// of date or damaged, by their source.
#pragma once

#include <optional>

#include "painter/object/painter.h"

// From now on the engine looks for them there.
void ReadLibrariesForEngine();

// Why an object can't be read; empty when it can.
std::string pzvEntryFailure(const std::string& library, const std::string& entry);
// Lets the person choose an object that can be read; of one in a file of its own only the path is there.
std::optional<PZV_OPENREQUEST> pzvSelectLibraryEntry(const PZV_PAINTER& painter);
