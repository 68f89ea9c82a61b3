// What the arguments of a statement are compared with, which tells their types.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "database/dialect.h"

struct KX_COMPARED {
    // SELECTs with one column, the other side of the comparison. What it can name depends on where it stands:
    // the first one that the database accepts is right.
    std::vector<std::string> reads;
    bool isList = false;  // it is one of several values
};

// For ":name" in any statement, the nearest comparison that tells something.
KX_COMPARED kxdbComparedWith(std::string_view sql, std::string_view argument, KX_DBDIALECT dialect = {});

// What ":name" is compared with so that times count: a day given for it stands for its midnight alone. With
// "<" and ">=" they don't.
std::vector<std::string> kxdbComparedByTimes(std::string_view sql, std::string_view argument,
                                             KX_DBDIALECT dialect = {});
