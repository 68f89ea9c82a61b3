#include "control/data/arrivals.h"

#include "engine/source/saved_rows.h"

namespace control {

std::vector<int> FilledColumns(const zve::Object& object) {
    return zve::filledColumns(object);
}

}  // namespace control
