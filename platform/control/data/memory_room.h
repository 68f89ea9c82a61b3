// Whether the memory has room for more rows. Whoever brings rows stops in time: where nothing is left,
// whatever else the program does meanwhile fails too, and unsaved work goes with it.
#pragma once

#include <cstdint>

namespace control {

// In bytes; nothing where the system doesn't tell.
struct OwnMemory {
    std::int64_t addresses = 0, data = 0, resident = 0;
};

class MemoryRoom {
  public:
    // Twice what was taken since has to stay free, for rows that show and are sorted take more than those
    // that just came. Cheap enough to be asked for each row; what was short once stays so.
    bool isShort();

  private:
    OwnMemory before_;       // when it was asked first; each limit is held against what grew of its own kind
    std::int64_t last_ = 0;  // when, in milliseconds
    bool isShort_ = false;
};

}  // namespace control
