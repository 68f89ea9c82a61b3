// Finds the top-level gobs near a place without looking at all of them.
#pragma once

#include <unordered_map>

#include "surface/gob.h"

namespace surface {

class GobIndex {
  public:
    // The gob was linked at the front or at the back of the top-level list.
    void addFront(KXDRAW_GOB& gob);
    void addBack(KXDRAW_GOB& gob);
    void remove(KXDRAW_GOB& gob);
    // The gob's area, or that of one of its members, changed.
    void changed(KXDRAW_GOB& gob);
    // Gobs whose area meets the rectangle (layout pixels, edges included), back to front.
    std::vector<KXDRAW_GOB*> find(const RECT& area);

  private:
    using Cell = std::vector<KXDRAW_GOB*>;

    void settle();
    void insert(KXDRAW_GOB& gob);
    void erase(KXDRAW_GOB& gob);

    std::unordered_map<std::uint64_t, Cell> cells_;
    Cell large_;
    Cell pending_;
    std::int64_t front_ = 0;
    std::int64_t back_ = 0;
    unsigned query_ = 0;
};

// Everything the gob covers, members included; edges included.
RECT AreaOf(const KXDRAW_GOB& gob);

}  // namespace surface
