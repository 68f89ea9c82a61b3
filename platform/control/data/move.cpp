#include "control/data/move.h"

#include <algorithm>

namespace control {

bool MoveRows(zve::Rows& source, long first, long last, zve::Rows& target, long before, bool removes,
              const MayGoOn& goesOn) {
    last = std::min(last, source.count());
    if (first < 1 || first > last) return false;
    if (removes && &source == &target) return source.move(first, last, before), true;
    std::vector<zve::RowId> moved;
    for (long row = first; row <= last; ++row) {
        bool isEmpty = true;
        for (int column = 1; column <= std::min(source.columnCount(), target.columnCount()); ++column) {
            const zve::Value value = source.value(row, column);
            isEmpty &= zve::isNull(value);
            target.arriving(column).append(value);
        }
        moved.push_back(target.arrivedUnseen(isEmpty ? zve::RowState::New : zve::RowState::NewModified));
        if (!goesOn() || source.count() < last) return false;
    }
    target.show(moved, std::max(before, 1L));
    if (removes) source.remove(first, last);
    return true;
}

}  // namespace control
