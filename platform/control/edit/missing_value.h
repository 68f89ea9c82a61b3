// What a new row still lacks before it can be saved: a person may have gone past a field that needs a value.
#pragma once

#include "control/report.h"

namespace control {

struct MissingValue {
    zve::RowId row;
    int column;
    std::string problem;  // one sentence
};
std::optional<MissingValue> FindMissingValue(Report& report);

}  // namespace control
