// What a stop leaves behind.
#pragma once

#include "engine/rows/rows.h"

namespace control {

// Without a reason somebody wanted it: what came is all to him.
inline zve::Missing MissingSince(const std::string& whyStopped) {
    const bool isWanted = whyStopped.empty();
    return {{}, isWanted ? "The retrieval was stopped before all rows came." : whyStopped, isWanted};
}

}  // namespace control
