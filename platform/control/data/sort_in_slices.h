// Sorts as many rows as there are, and lets the program live meanwhile.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "control/data/may_go_on.h"

namespace control {

// Equal ones stay as they were. False: the work was ended.
template <class Before>
bool SortInSlices(std::vector<std::uint32_t>& rows, const Before& before, const MayGoOn& goesOn) {
    constexpr std::size_t kRun = 1024;
    const auto at = [&](std::size_t place) { return rows.begin() + static_cast<std::ptrdiff_t>(place); };
    for (std::size_t begin = 0; begin < rows.size(); begin += kRun) {
        std::stable_sort(at(begin), at(std::min(begin + kRun, rows.size())), before);
        if (!goesOn()) return false;
    }
    std::vector<std::uint32_t> merged(rows.size());
    for (std::size_t width = kRun; width < rows.size(); width *= 2, rows.swap(merged))
        for (std::size_t begin = 0; begin < rows.size(); begin += 2 * width) {
            const std::size_t middle = std::min(begin + width, rows.size());
            const std::size_t end = std::min(begin + 2 * width, rows.size());
            std::size_t left = begin, right = middle;
            for (std::size_t place = begin; place < end; ++place) {
                const bool takesRight = right < end && (left == middle || before(rows[right], rows[left]));
                merged[place] = rows[takesRight ? right++ : left++];
                if (place % kRun == 0 && !goesOn()) return false;
            }
        }
    return true;
}

}  // namespace control
