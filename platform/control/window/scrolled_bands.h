// Headers and footers for which a window has no room beside its rows: they scroll with them.
#pragma once

#include <algorithm>
#include <utility>

#include "control/layout/plan.h"

namespace control {

struct ScrolledBands {
    int headers = 0;  // how high they stand above the first row
    int footer = 0;   // and below the last one

    ScrolledBands(const Plan& plan, int window) {
        const int enough = std::max(std::min(plan.detail.height, window / 4), 1);
        int above = 0;
        for (const Band& header : plan.headers) above += header.height;
        if (window - above < enough) headers = std::exchange(above, 0);
        if (window - above - plan.footer.height < enough) footer = plan.footer.height;
    }
};

}  // namespace control
