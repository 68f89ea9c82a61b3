// A compiled object that goes with its holder.
#pragma once

#include <memory>

#include "engine/engine.h"

struct PZV_OBJECTDESTROYER {
    void operator()(ZVE_OBJECT* object) const { zveDestroyObject(object); }
};
using PZV_COMPILED = std::unique_ptr<ZVE_OBJECT, PZV_OBJECTDESTROYER>;
