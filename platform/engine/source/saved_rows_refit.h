// The rows that an object's source holds, when its table gets other columns.
#pragma once

#include <string>
#include <vector>

#include "engine/object/model.h"

namespace zve {

// The columns that rows have cells for, in their order: neither computed ones nor large objects.
bool comesWithRows(const Element& column);  // large objects and computed columns don't
std::vector<int> filledColumns(const Object& object);

// A crosstab whose columns come with the rows keeps those that it sums up.
bool keepsSourceRows(const Object& object);

// The rows of `before` for the columns of `after`. For each of these `formers` has the number that it had
// before, from 1; 0 leaves its cells empty.
std::string savedRowsFor(const Object& before, const Object& after, const std::vector<int>& formers);

}  // namespace zve
