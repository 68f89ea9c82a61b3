#include "control/data/move.h"

#include <algorithm>

namespace control {

bool MoveRows(zve::Rows& source, long first, long last, zve::Rows& target, long before, bool removes) {
    last = std::min(last, source.count());
    if (first < 1 || first > last) return false;
    if (removes && &source == &target) return source.move(first, last, before), true;
    std::vector<zve::RowId> moved;
    for (long row = first; row <= last; ++row) moved.push_back(source.id(row));
    long place = before < 1 ? 1 : std::min(before, target.count() + 1);
    for (const zve::RowId row : moved) {
        target.insert(place);
        for (int column = 1; column <= std::min(source.columnCount(), target.columnCount()); ++column)
            target.set(place, column, source.column(column).value(row));
        ++place;
    }
    if (removes)
        for (long row = last; row >= first; --row) source.remove(row);
    return true;
}

}  // namespace control
