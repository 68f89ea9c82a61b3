// Rows beside the program: within an object, or in a block that somebody keeps.
#include <algorithm>
#include <utility>

#include "control/data/kept_nested.h"
#include "control/data/kept_rows.h"
#include "control/data/saved_rows.h"
#include "control/dialogs/progress.h"
#include "control/kept_reports.h"
#include "control/layout/filled_rows.h"
#include "control/window/control_window.h"

namespace control {

std::string ControlWindow::keptBlock() {
    acceptRichText();
    fetchWaiting(true);
    reportsWithin.fetchNeeded();
    const auto lasting = work.begin();
    const FilledRows rows(report.placement);
    return KeptBlock(report, crosstab_.get(), whileOpen());
}

bool ControlWindow::restoreBlock(std::string_view block) {
    if (isBusy()) return false;
    acceptRichText();  // of a row that is about to go
    {
        const auto lasting = work.begin();
        if (!RestoreBlock(block, report, crosstab_.get(), whileOpen())) return false;
    }
    reportsWithin.keptByObject(false);
    if (crosstab_) makeCrosstab(lastMessage);
    if (window) showFromStart();
    return true;
}

void ControlWindow::addSavedRows(std::string rows) {
    if (isBusy() || rows.empty()) return;
    const bool sumsUp = crosstab_ && !crosstab_->hasFixedColumns();
    if (!sumsUp) report.object->object.savedRows = std::move(rows);
    {
        const auto lasting = work.begin();
        const MayGoOn looks = whileOpen();
        if (sumsUp) crosstab_->addSavedRows(std::move(rows), looks);
        const Placement::InSlices slices(report.placement, looks);
        if (!sumsUp) report.addSavedRows(looks);
        if (!crosstab_) RestoreUnsaved(report);
    }
    reportsWithin.keptByObject(true);
    if (window && sumsUp) makeCrosstab(lastMessage);
    if (window && report.richText) planAnew();
    if (window) rowsReordered();
}

void ControlWindow::giveRows(zve::Object& object) {
    const auto lasting = work.begin();
    Lookout lookout;
    const FilledRows rows(report.placement);
    KeepRows(report, crosstab_.get(), object, [&] { return lookout.lookIfDue(), true; });
}

bool ControlWindow::giveReports(zve::Object& object) {
    if (zveLacksReports(object)) reportsWithin.needAll();
    reportsWithin.fetchNeeded();
    if (!reportsWithin.ask() || !window) return false;
    {
        const auto lasting = work.begin();
        Lookout lookout;
        KeepMissingNested(report, object, [&] { return lookout.lookIfDue(), true; });
    }
    return AnswersAll(object) || isWhole(reportsWithin.objection());
}

// Who asks in the middle of other work gets them at once. "!" is the answer to somebody who cancelled.
std::string ControlWindow::savedRows(Which which) {
    const auto write = which == Which::All ? AllSavedRows : SavedRows;
    const zve::Object& object = report.object->object;
    const FilledRows filled(report.placement);
    if (isBusy()) return write(object, *report.rows, [] { return true; });
    const auto lasting = work.begin();
    Progress progress(window, "Rows", "Reading the rows...");
    std::string text = write(object, *report.rows, [&] { return progress.goesOn(); });
    return progress.goesOn() ? std::move(text) : std::string("!");
}

}  // namespace control

std::vector<long> zveKeepRows(HWND window, ZVE_ROWS which) {
    const auto control = control::ControlWindow::of(window);
    if (!control) return {};
    const control::FilledRows filled(control->report.placement);
    zve::Rows& rows = *control->report.rows;
    std::vector<zve::RowId> order;
    if (which == ZVE_ROWS::ALL) order = control::KeptOrder(rows);
    for (long row = 1; which == ZVE_ROWS::SHOWN && row <= rows.count(); ++row) order.push_back(rows.id(row));
    std::vector<long> now;  // by row
    for (std::size_t i = 0; i < order.size(); ++i) {
        now.resize(std::max<std::size_t>(now.size(), order[i] + 1));
        now[order[i]] = static_cast<long>(i) + 1;
    }
    std::vector<long> places;
    for (const zve::RowId row : std::exchange(rows.kept, std::move(order)))
        places.push_back(row < now.size() ? now[row] : 0);
    return places;
}

void zveWantAllRows(HWND window) {
    if (const auto control = control::ControlWindow::of(window)) control->report.rows->wantUntouched();
}

bool zveKeepReports(HWND window, ZVE_OBJECT* object) {
    const auto control = control::ControlWindow::of(window);
    return control && control->giveReports(object->object);
}

bool zveAskForReports(HWND window) {
    const auto control = control::ControlWindow::of(window);
    return control && control->reportsWithin.ask() && control->window;
}

void zveNeedReports(HWND window) {
    if (const auto control = control::ControlWindow::of(window)) control->reportsWithin.needAll();
}
