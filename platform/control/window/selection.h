// The rows that a person chose. All of a million are chosen as fast as one.
#pragma once

#include <vector>

#include "engine/rows/rows.h"

namespace control {

class Selection {
  public:
    bool contains(zve::RowId row) const { return row < marks_.size() && marks_[row]; }
    void set(zve::RowId row, bool chosen) {
        if (contains(row) == chosen) return;
        if (row >= marks_.size()) marks_.resize(std::size_t{row} + 1);
        marks_[row] = chosen;
        chosen ? ++count_ : --count_;
    }
    long count() const { return count_; }
    void clear() { *this = {}; }

  private:
    std::vector<bool> marks_;
    long count_ = 0;
};

}  // namespace control
