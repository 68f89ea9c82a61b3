// Behind a star stand the columns that the tables have now: where one has come or gone, those behind it have
// moved.
#pragma once

#include <string>
#include <vector>

#include "database/database.h"
#include "engine/object/model.h"

namespace control {

// Where in the result the columns stand that the object fills, from 1; none as long as each is where it was.
// Error: one can't be told among them.
std::vector<std::size_t> StarPlaces(const zve::Object& source, const std::vector<KX_DBCOLUMN>& columns,
                                    std::string& error);

}  // namespace control
