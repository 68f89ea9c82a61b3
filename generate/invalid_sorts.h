// Sort orders whose expressions aren't valid any more.
#pragma once

#include <optional>

#include "engine/object/model.h"
#include "painter/object/painter.h"

// Takes invalid sort orders out of the object, and answers what was wrong with the first; nothing: all are
// valid.
std::optional<std::string> pzvDropInvalidSorts(const PZV_PAINTER& painter, zve::Object& object);
