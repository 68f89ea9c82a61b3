// Which columns of a data source are the same when it becomes another one.
#pragma once

#include <string>
#include <vector>

#include "engine/object/model.h"

// Of "owner.table.column" the last name, and all before it: a column's table, or a table's owner. In lower
// case.
std::string pzvNameIn(std::string_view dbName);
std::string pzvOwnerIn(std::string_view dbName);

// Large objects and computed columns don't come with the rows.
bool pzvComesWithRows(const zve::Element& column);

// For each described column the number of its like among those that are there; 0 for a new one. They go by
// their names in the database.
std::vector<int> pzvFormerColumns(const std::vector<zve::Element>& described,
                                  const std::vector<zve::Element>& now);
