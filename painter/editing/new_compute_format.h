// What a computed field will show, before there are rows.
#pragma once

#include <string>

#include "painter/object/painter.h"

struct PZV_EXPECTED {
    std::string format;  // totals of a column look like the column
    std::string sample;  // what an ordinary row would bring
    int width = 0;       // pixels of the widest number that it is worked out from
};
PZV_EXPECTED pzvExpectedResult(const PZV_PAINTER& painter, const std::string& expression);

// Of a text the longest that conditions, counts and totals over many rows may bring.
std::string pzvLongestResult(const PZV_PAINTER& painter, const std::string& expression,
                             std::string_view format);
