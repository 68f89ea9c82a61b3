// Finds the gobs near a place without looking at all of them. A group is found as one, but the members of a
// multiple selection are found one by one, each at the depth where it stood: selecting changes no picture.
#pragma once

#include <unordered_map>

#include "surface/gob.h"

namespace surface {

class GobIndex {
  public:
    void orderInFront(KXDRAW_GOB& gob);
    void orderBehind(KXDRAW_GOB& gob);
    void orderAt(KXDRAW_GOB& gob, std::int64_t order);
    // When the gob is linked into a list, and before it leaves it.
    void add(KXDRAW_GOB& gob);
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
