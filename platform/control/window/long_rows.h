// Rows with reports in them may be far higher than the window. People read on within them, whichever row is
// the current one.
#pragma once

#include <algorithm>

#include "control/report.h"

namespace control {

inline bool HasLongRows(Report& report) {
    bool found = report.isComposite();
    report.plan.eachBand([&](const Band& band) {
        found = found || (!band.isOnEachPage() && std::ranges::any_of(band.items, [](const Item& item) {
                    return item.grows && item.kind == ZVE_CONTROLKIND::REPORT;
                }));
    });
    return found;
}

}  // namespace control
