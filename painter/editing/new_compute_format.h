// What a computed field will show, before there are rows.
#pragma once

#include <string>

#include "painter/object/painter.h"

struct PZV_EXPECTED {
    std::string format;   // totals of a column look like the column
    std::string sample;   // what ordinary rows would bring
    std::string longest;  // also where conditions choose a text
    int width = 0;        // pixels of the widest number that it is worked out from
};
PZV_EXPECTED pzvExpectedResult(const PZV_PAINTER& painter, const std::string& expression);
