// Rows come, go and change places. While a retrieval runs they keep their order.
#include <algorithm>

#include "control/data/find_row.h"
#include "control/data/move_rows.h"
#include "control/data/sort_and_filter.h"
#include "control/dialogs/progress.h"
#include "control/window/control_window.h"
#include "scope/raised.h"

namespace control {

long ControlWindow::deleteRow(long row) {
    if (readOnly() || ordering_ || row < 1 || row > report.rows->count()) return -1;
    const bool wasCurrent = row == currentRow();
    report.rows->remove(row, row);
    if (wasCurrent) notify(ZVEN_ROW_CHANGED);
    return 1;
}

long ControlWindow::deleteAll() {
    if (readOnly() || retrieving_ || ordering_) return -1;
    endRetrieve();
    report.rows->removeAll();
    cutShort_.clear();
    current_.reset();
    editing.refresh();
    return 0;
}

long ControlWindow::restoreRows(long before, long count) {
    return readOnly() || ordering_ ? 0 : report.rows->restore(before, count);
}

bool ControlWindow::moveRows(long first, long last, ControlWindow& target, long before, bool removes) {
    bool areMoved = false;
    {
        const scope::Raised busy(busy_), targetBusy(target.busy_), ordering(ordering_);
        Progress progress(window, removes ? "Move Rows" : "Copy Rows", "Copying the rows...");
        areMoved = MoveRows(*report.rows, first, last, *target.report.rows, before, removes,
                            [&] { return progress.goesOn() && target.window; });
    }
    if (window) rowsReordered();
    return areMoved;
}

long ControlWindow::find(std::string_view condition, long first, long last) {
    fetchWaiting(true);
    if (isBusy()) return FindRow(report, condition, first, last, [] { return true; });
    const scope::Raised busy(busy_);
    Progress progress(window, "Find", "Looking through the rows...");
    return FindRow(report, condition, first, last, [&] { return progress.goesOn(); });
}

long ControlWindow::order(std::string_view title, std::string_view text,
                          const std::function<bool(const MayGoOn& goesOn)>& work) {
    fetchWaiting(true);
    if (isBusy() || !window) return -1;
    bool isValid = false;
    {
        Progress progress(window, title, text);
        const scope::Raised busy(busy_), ordering(ordering_);
        const Placement::InSlices slices(report.placement, [&] { progress.goesOn(); });
        isValid = work([&] { return progress.goesOn(); });
    }
    if (window) {
        rowsReordered();
        notify(ZVEN_SCROLLED);  // other rows are in sight
    }
    return isValid ? 0 : -1;
}

bool ControlWindow::sortBy(const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn) {
    isSortInvalid_ = !SortRows(report, keys, goesOn);
    return !isSortInvalid_;
}

long ControlWindow::sort() {
    return order("Sort", "Sorting the rows...", [&](const MayGoOn& goesOn) {
        const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
        if (std::exchange(losesOrder, false) && header.sort.empty()) ArrangeAsArrived(*report.rows);
        return sortBy(header.sort, goesOn);
    });
}

long ControlWindow::filter() {
    return order("Filter", "Filtering the rows...", [&](const MayGoOn& goesOn) {
        const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
        if (!FilterRows(report, header.filter, goesOn)) return false;
        // Rows that come back stand behind the others.
        ArrangeAsArrived(*report.rows);
        needReports(NestedRetrieval::Since::AllRows);
        return sortBy(header.sort, goesOn);
    });
}

}  // namespace control
