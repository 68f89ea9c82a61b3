// When two values are one and the same, as 1 and 1.00 are: for finding the code of a value, or its place in
// a crosstab.
#pragma once

#include "engine/format/value.h"

namespace zve {

// For maps by value. Equal numbers are one value, however exact they are.
struct SameValue {
    std::size_t operator()(const Value& value) const;
    bool operator()(const Value& left, const Value& right) const;
};

}  // namespace zve
