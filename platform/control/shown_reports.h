// The reports that an object shows, be it within one another.
#pragma once

#include <string>

#include "engine/engine.h"

// Whether one of them is that entry, which may be about to be stored there. Each is looked for where the one
// around it finds it: elsewhere another one may have its name.
bool zveContainsReport(const ZVE_OBJECT& object, const std::string& library, const std::string& entry);
