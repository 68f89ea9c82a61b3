// Rows on their way to the database and to files.
#include "control/data/kept_rows.h"
#include "control/dialogs/progress.h"
#include "control/edit/raised.h"
#include "control/window/control_window.h"

namespace control {

// The rows keep their places and values until all are saved.
Updated ControlWindow::writeChanges() {
    const Raised busy(busy_), ordering(ordering_), saving(saving_);
    LoneProgress progress(window, "Update");
    return UpdateRows(report, *transaction, [&](long written) {
        return progress.goesOn([&] {
            return "Saving the rows... " + (written ? std::to_string(written) + " written" : std::string());
        });
    });
}

// A refused row becomes the current one, so that it can be mended; also one that can't be deleted, or all
// later updates would fail of it.
long ControlWindow::update() {
    if (isBusy()) return -1;
    lastMessage.clear();
    if (readOnly()) {
        tell("The object is read-only.");
        return -1;
    }
    fetchWaiting(true);  // a rollback would end it
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    if (!window) return -1;
    if (!transaction) {
        tell("There is no connection to a database.");
        return -1;
    }
    const Updated updated = writeChanges();
    if (window) rowsReordered();  // what the database answered may show
    if (updated.isPastStop) tell("It was too late to cancel: the rows are saved.");
    if (updated.error.empty()) return updated.rows;
    if (updated.isUnsure) {
        tell(updated.error);
        return ZVE_UNSURE;
    }
    long refused = 0;
    if (updated.refused) {
        report.rows->restoreRow(*updated.refused);
        refused = report.rows->rowOf(*updated.refused);
    }
    if (refused) goToRow(refused);
    tell((refused ? "Row " + std::to_string(refused) + ": " : "") + updated.error);
    return updated.areSomeSaved ? ZVE_SOME_SAVED : -1;
}

std::string ControlWindow::keptBlock() {
    fetchWaiting(true);
    const Raised busy(busy_);
    Lookout lookout;
    return KeptBlock(report, crosstab_.get(), [&] { return lookout.lookIfDue(), window != nullptr; });
}

bool ControlWindow::takeBlock(std::string_view block) {
    if (isBusy()) return false;
    endRetrieve();
    {
        const Raised busy(busy_);
        Lookout lookout;
        const auto looks = [&] { return lookout.lookIfDue(), window != nullptr; };
        if (!TakeBlock(block, report, crosstab_.get(), looks)) return false;
    }
    cutShort_.clear();
    if (crosstab_) makeCrosstab();
    if (window) showFromStart();
    return true;
}

void ControlWindow::takeSavedRows(std::string rows) {
    if (isBusy() || rows.empty()) return;
    const bool sumsUp = crosstab_ && !crosstab_->hasFixedColumns();
    if (!sumsUp) report.object->object.savedRows = std::move(rows);
    {
        const Raised busy(busy_);
        Lookout lookout;
        const auto looks = [&] { return lookout.lookIfDue(), window != nullptr; };
        if (sumsUp) crosstab_->takeSavedRows(std::move(rows), looks);
        const Placement::InSlices slices(report.placement, looks);
        if (!sumsUp) report.takeSavedRows(looks);
    }
    if (window && sumsUp) makeCrosstab();
    if (window && report.richText) planAnew();
    if (window) showFromStart();
}

void ControlWindow::giveRows(zve::Object& object) {
    const Raised busy(busy_);
    Lookout lookout;
    KeepRows(report, crosstab_.get(), object, [&] { return lookout.lookIfDue(), true; });
}

}  // namespace control
