// The reports within its rows that an object keeps beside them.
#pragma once

#include <string>

#include "engine/engine.h"

// They belong to a control by its name, and follow that. False: it keeps none.
bool zveRenameKeptReports(zve::Object& object, const std::string& from, const std::string& to);
