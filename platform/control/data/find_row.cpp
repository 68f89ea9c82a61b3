#include "control/data/find_row.h"

#include <algorithm>

#include "engine/access/scope.h"

namespace control {

long FindRow(Report& report, std::string_view condition, long first, long last, const MayGoOn& goesOn) {
    std::string error;
    const auto expression = zve::Expression::compile(condition, zve::ObjectScope(*report.object), error,
                                                     zve::Expression::Purpose::Condition);
    if (!expression) return -1;
    zve::Evaluator holds(*expression, report.placement);
    const long count = report.rows->count();
    // What begins behind the last row, or in front of the first on the way up, has come to its end.
    if (std::max(first, 1L) > count || (first == 0 && last == 1)) return 0;
    const long step = first <= last ? 1 : -1;
    const long end = std::clamp(last, 1L, count);
    for (long row = std::max(first, 1L); step > 0 ? row <= end : row >= end; row += step) {
        if (holds.isTrue(row)) return row;
        if (!goesOn()) return 0;
    }
    return 0;
}

}  // namespace control
