// Which columns of a data source are the same when it becomes another one.
#pragma once

#include <string>
#include <vector>

#include "database/dialect.h"
#include "engine/object/model.h"

// Of "owner.table.column" the last name, and all before it: a column's table, or a table's owner. In lower
// case.
std::string pzvNameIn(std::string_view dbName);
std::string pzvOwnerIn(std::string_view dbName);

// A SELECT, or any other source, and what it brings: columns of a table section with their names in the
// database.
struct PZV_SOURCECOLUMNS {
    std::string_view source;
    std::vector<zve::Element> columns;
    bool isRefused = false;  // the database has other names by now
};

// For each column that a source brings now the place of the same one before, from 0; -1 for a new one: what
// stands over the former one would be wrong over another value. It is the same while it is made in the same
// way, or is called the same, or an expression without a name is made of it alone, or stands where another
// one stood; also where a table's column stood, when the database refuses what was there before.
std::vector<int> pzvFormerColumns(const PZV_SOURCECOLUMNS& now, const PZV_SOURCECOLUMNS& before,
                                  KX_DBDIALECT dialect = {});
