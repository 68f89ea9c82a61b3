// How a column of an object says that Tab passes over it. One with 0 can't be entered at all.
#pragma once

constexpr int kNoTabStop = 32766;  // its tab sequence

namespace zve {

constexpr bool isTabStop(long sequence) {
    return sequence > 0 && sequence != kNoTabStop;
}

}  // namespace zve
