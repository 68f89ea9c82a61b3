// Sort orders whose expressions aren't valid any more.
#pragma once

#include <optional>

#include "engine/object/model.h"
#include "painter/object/painter.h"

// Leaves them out of the object and answers what was wrong with the first; nothing: all of them are valid.
std::optional<std::string> pzvDropInvalidSorts(const PZV_PAINTER& painter, zve::Object& object);
