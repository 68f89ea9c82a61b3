#include "engine/iterator/iterator.h"
#include "engine/object/model.h"

std::int32_t ZVE_ATTR::number(std::int32_t whenUnset) const {
    return isSet ? zve::numberIn(value) : whenUnset;
}
