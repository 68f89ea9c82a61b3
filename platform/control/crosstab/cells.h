// Rows in, cells out: each row of the source belongs to one combination of values that stands down the side,
// and to one that stands across the top.
#pragma once

#include <functional>
#include <memory>

#include "engine/expression/expression.h"
#include "engine/rows/rows.h"

namespace control {

using Combination = std::vector<zve::Value>;

struct CrosstabExpressions {
    std::vector<zve::Expression> rows, columns, values;
};

struct Crossed {
    std::vector<Combination> down;
    std::vector<Combination> across;
    // Row by row: the values for each combination across, then those of the whole row.
    std::vector<zve::Value> cells;
    long rowsLeftOut = 0;
    std::string refusal;  // why there is nothing of all that: it would be too large
};

// Combinations come in the order of their values, as their types have it, null first. When `only` names those
// that may stand across, rows with others are left out. `goOn` is asked every few milliseconds and may let
// messages through; false ends the work, and what has come together by then isn't complete.
Crossed Cross(const CrosstabExpressions& expressions, const zve::Rows& source,
              const std::vector<zve::Value>& arguments, const std::vector<Combination>* only,
              const std::function<bool()>& goOn);

}  // namespace control
