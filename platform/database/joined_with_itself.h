// A table that a SELECT joins with itself, such as dogs with their sires: each row of the result shows
// several of its rows, whose columns databases call alike.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "database/dialect.h"

struct KX_SHOWNCOLUMN {
    std::string dbName;     // "table.column"
    bool isMarked = false;  // tells which of the rows is meant
};

// For each column that shows another row of the table than the one that is meant, what the SELECT calls it:
// "dog_2.name". Empty for all others. Without marks the first row that shows is meant.
std::vector<std::string> kxdbColumnsOfOtherRows(std::string_view select, const std::string& table,
                                                const std::vector<KX_SHOWNCOLUMN>& columns,
                                                KX_DBDIALECT dialect = {});
