// Rows come, go and change places. While a retrieval runs they keep their order.
#include <algorithm>
#include <ranges>

#include "control/all_rows.h"
#include "control/data/find_row.h"
#include "control/data/move_rows.h"
#include "control/data/sort_and_filter.h"
#include "control/data/update.h"
#include "control/dialogs/progress.h"
#include "control/layout/filled_rows.h"
#include "control/window/control_window.h"

namespace control {

long ControlWindow::deleteRow(long row) {
    if (readOnly() || work.keepsPlaces() || row < 1 || row > report.rows->count()) return -1;
    const bool wasCurrent = row == currentRow();
    report.rows->remove(row, row);
    if (wasCurrent) notify(ZVEN_ROW_CHANGED);
    return 1;
}

long ControlWindow::deleteAll() {
    if (readOnly() || retrieval.isRunning() || work.keepsPlaces()) return -1;
    if (!fetchRows()) return -1;  // or Update would leave the others
    report.rows->removeAll();
    current_.reset();
    editing.refresh();
    return 0;
}

long ControlWindow::restoreRows(long before, long count) {
    return readOnly() || work.keepsPlaces() ? 0 : report.rows->restore(before, count);
}

bool ControlWindow::moveRows(long first, long last, ControlWindow& target, long before, bool removes) {
    if (last > report.rows->count() && !fetchRows()) return false;
    std::optional<std::vector<zve::RowId>> arrived;
    {
        const auto lasting = work.beginKeepingPlaces(), targets = target.work.begin();
        Progress progress(window, removes ? "Move Rows" : "Copy Rows", "Copying the rows...");
        arrived = MoveRows(*report.rows, first, last, *target.report.rows, before, removes,
                           [&] { return progress.goesOn() && target.window; });
    }
    if (window) rowsReordered();
    const std::string unsaved = arrived ? UnsavedValues(target.report, *arrived) : std::string();
    if (!unsaved.empty()) target.tell(unsaved);
    return arrived.has_value();
}

long ControlWindow::find(std::string_view condition, long first, long last) {
    fetchWaiting(true);
    if (isBusy()) return FindRow(report, condition, first, last, [] { return true; });
    const auto lasting = work.begin();
    Progress progress(window, "Find", "Looking through the rows...");
    const long found = FindRow(report, condition, first, last, [&] { return progress.goesOn(); });
    return found || progress.goesOn() ? found : ZVE_CANCELLED;
}

long ControlWindow::order(std::string_view title, std::string_view text,
                          const std::function<bool(const MayGoOn& goesOn)>& arrange) {
    fetchWaiting(true);
    if (isBusy() || !window) return -1;
    bool isValid = false, isCancelled = false;
    const NestedRetrieval::Questions asked = NestedRetrieval::questionsOfMany(report);
    {
        Progress progress(window, title, text);
        const auto lasting = work.beginKeepingPlaces();
        const Placement::InSlices slices(report.placement, [&] { progress.goesOn(); });
        const ShownRows before(report.rows);
        isValid = arrange([&] { return progress.goesOn(); });
        isCancelled = !progress.goesOn();
        if (isCancelled) before.showAgain();
    }
    if (window) {
        rowsReordered();
        reportsWithin.followOrder(asked);
        notify(ZVEN_SCROLLED);  // other rows are in sight
    }
    return isCancelled ? ZVE_CANCELLED : isValid ? 0 : -1;
}

bool ControlWindow::sortBy(const std::vector<ZVE_SORTKEY>& keys, const MayGoOn& goesOn) {
    const bool isValid = SortRows(report, keys, goesOn);
    report.rows->unarranged = isValid ? "" : "Sort or GroupSort is invalid. The rows are not sorted by it.";
    return isValid;
}

// What the person chose and cancelled must not come back with the next retrieval. What the object said all
// the time stays, though the rows don't follow it.
long ControlWindow::settleOrder(long result, zve::PropertyId property, std::optional<std::string>& former) {
    const std::optional<std::string> before = std::exchange(former, std::nullopt);
    zve::Element* const table = report.object->object.first(zve::Section::TABLE);
    if (!table) return result;  // a new design may have none
    if (result != ZVE_CANCELLED) {
        // The next retrieval makes a crosstab anew, from its design.
        const std::string name = property == zve::PropertyId("sort") ? "sort" : "filter";
        if (before)
            changeCrosstab("zevoform.table." + name + "=\"" + zveEscapeText(table->value(property)) + '"');
        return result;
    }
    if (!before)
        report.rows->unarranged = "It was cancelled to put the rows in order. They show as before.";
    else if (before->empty())
        table->unset(property);
    else
        table->set(property, *before);
    return result;
}

long ControlWindow::sort() {
    const bool wasSorted = formerSort && !formerSort->empty();
    const long result = order("Sort", "Sorting the rows...", [&](const MayGoOn& goesOn) {
        const std::vector<ZVE_SORTKEY> keys = query.order();
        if (wasSorted && keys.empty()) ArrangeAsArrived(*report.rows);
        return sortBy(keys, goesOn);
    });
    return settleOrder(result, "sort", formerSort);
}

namespace {

// On paper: a row that only began by itself splits no group there.
int SplitLevel(Report& report) {
    const FilledRows rows(report.placement);
    return report.placement.splitLevel();
}

// Nothing says yet where they belong, and somebody may be about to fill them: each stays above the same row.
class UntouchedRows {
  public:
    explicit UntouchedRows(zve::Rows& rows) : rows_(rows) {
        for (const long row : rows.untouched())
            above_.emplace_back(rows.id(row),
                                row < rows.count() ? std::optional(rows.id(row + 1)) : std::nullopt);
    }
    void putBack() const {
        for (const auto& [id, below] : above_ | std::views::reverse) {
            const long row = rows_.rowOf(id);
            rows_.move(row, row, below ? rows_.rowOf(*below) : rows_.count() + 1);
        }
    }

  private:
    zve::Rows& rows_;
    std::vector<std::pair<zve::RowId, std::optional<zve::RowId>>> above_;
};

// Months come in parts where rows of several years are sorted by their days, and stay so. Down to which level
// groups are whole in such an order.
int WholeLevels(Report& report, const std::vector<int>& columns, const MayGoOn& goesOn) {
    std::vector<ZVE_SORTKEY> keys;
    for (const int column : columns) keys.push_back({'#' + std::to_string(column)});
    const ShownRows before(report.rows);
    SortRows(report, keys, goesOn);
    const int split = SplitLevel(report);
    before.showAgain();
    return split ? split - 1 : static_cast<int>(report.plan.groups.size());
}

}  // namespace

// Groups that the order itself splits may be meant so: their rows stay where they are.
long ControlWindow::joinGroups(const std::vector<int>& columns) {
    const std::vector<ZVE_SORTKEY> keys = query.order();
    if ((keys.empty() && columns.empty()) || !report.rows->unarranged.empty()) return 0;
    const int split = SplitLevel(report);
    if (!split) return 0;
    bool areJoined = false;
    const long result = order("Sort", "Sorting the rows...", [&](const MayGoOn& goesOn) {
        const ShownRows before(report.rows);
        const UntouchedRows untouched(*report.rows);
        SortRows(report, keys, goesOn);
        if (!columns.empty() && SplitLevel(report)) {
            JoinGroups(report, columns, WholeLevels(report, columns, goesOn), goesOn);
            SortRows(report, {}, goesOn);
        }
        untouched.putBack();
        const int left = SplitLevel(report);
        areJoined = !left || left > split;
        if (!areJoined) before.showAgain();
        return true;
    });
    return result ? result : areJoined;
}

long ControlWindow::filter() {
    const long result = order("Filter", "Filtering the rows...", [&](const MayGoOn& goesOn) {
        const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
        if (!FilterRows(report, header.filter, goesOn)) return false;
        // Rows that come back stand behind the others.
        ArrangeAsArrived(*report.rows);
        reportsWithin.need(NestedRetrieval::Since::AllRows);
        return sortBy(query.order(), goesOn);
    });
    if (result != ZVE_CANCELLED) formerSort.reset();  // it sorts, too
    return settleOrder(result, "filter", formerFilter);
}

void ControlWindow::arrange(const std::vector<long>& numbers) {
    zve::Rows& rows = *report.rows;
    if (work.keepsPlaces() || std::ssize(numbers) > rows.count()) return;
    const NestedRetrieval::Questions asked = NestedRetrieval::questionsOfMany(report);
    std::vector<zve::RowId> ids;
    for (const long row : numbers) ids.push_back(rows.id(row));
    rows.arrange(ids);
    reportsWithin.followOrder(asked);
}

bool ControlWindow::showAgain(const ShownRows& rows) {
    const long result = order("Sort", "Sorting the rows...", [&](const MayGoOn&) {
        reportsWithin.need(NestedRetrieval::Since::AllRows);
        return rows.areOf(report.rows) && rows.showAgain();
    });
    return result == 0;
}

}  // namespace control
