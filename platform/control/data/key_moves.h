// Rows that get other keys, and may take each other's.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/format/value.h"

namespace control {

using Key = std::vector<zve::Value>;  // the values of all key columns
struct KeyMove {
    Key from, to;
};
struct KeyStep {
    std::size_t move = 0;
    bool stepsAside = false;  // to a key that nobody has: its own is free only after further steps
    bool operator==(const KeyStep&) const = default;
};
// Each key is free before somebody takes it.
std::vector<KeyStep> OrderKeyMoves(const std::vector<KeyMove>& moves);

}  // namespace control
