#include "control/data/move_rows.h"

#include <algorithm>

namespace control {

namespace {

std::vector<zve::RowId> IdsOf(const zve::Rows& rows, long first, long last) {
    std::vector<zve::RowId> ids;
    for (long row = first; row <= std::min(last, rows.count()); ++row) ids.push_back(rows.id(row));
    return ids;
}

}  // namespace

std::optional<std::vector<zve::RowId>> MoveRows(zve::Rows& source, long first, long last, zve::Rows& target,
                                                long before, bool removes, const MayGoOn& goesOn) {
    last = std::min(last, source.count());
    if (first < 1 || first > last) return std::nullopt;
    std::vector<zve::RowId> moved;
    if (removes && &source == &target) {
        source.move(first, last, before);
        return moved;
    }
    const std::vector<zve::RowId> wanted = IdsOf(source, first, last);
    const unsigned resets = source.resets(), targetResets = target.resets();
    for (const zve::RowId row : wanted) {
        bool isEmpty = true;
        for (int column = 1; column <= std::min(source.columnCount(), target.columnCount()); ++column) {
            const zve::Value value = source.column(column).value(row);
            isEmpty &= zve::isNull(value);
            target.arriving(column).appendAgain(value);
        }
        moved.push_back(target.arrivedUnseen(isEmpty ? zve::RowState::New : zve::RowState::NewModified));
        if (!goesOn() || source.resets() != resets || target.resets() != targetResets) return std::nullopt;
    }
    // Another control that shows the rows may have put others there: those were not copied.
    if (removes && IdsOf(source, first, last) != wanted) return std::nullopt;
    target.show(moved, std::max(before, 1L));
    if (removes) source.remove(first, last);
    return moved;
}

}  // namespace control
