// The design changes while somebody looks at the rows, or types into them. What the object says is made anew;
// what the person did to the control stays, and so do the rows.
#include "control/window/control_window.h"

namespace control {

void ControlWindow::changeDesign(Report::Object design, ZVE_KEPT kept) {
    const auto self = shared_from_this();
    zve::Element& view = report.object->object.view;  // the person's
    view.set("syntax.modified", "no");
    design->object.view = view;
    design->object.revision = report.object->object.revision + 1;
    printing.followDesign(*design);
    formerSort.reset();
    formerFilter.reset();

    const long first = isPreview() && preview_.top() > 0 ? firstVisibleRow() : 0;
    // A row may go on over many pages.
    const std::int64_t within =
        first ? preview_.top() - std::int64_t{preview_.pageStep()} * report.pages.pageOf(first) : 0;
    const bool isAtBeginning = scrolled_.areAtBeginning();
    ListSources lists;
    NestedRetrieval::Came reports;
    if (kept == ZVE_KEPT::REPORTS) {
        lists = ListSourcesOf(*report.object);
        reports = NestedRetrieval::releaseAll(report);
    } else {
        reportsWithin.forget();
    }
    if (kept == ZVE_KEPT::NOTHING)
        showOtherRows(std::move(design));
    else
        showSameRows(std::move(design));
    if (!window) return;  // a crosstab lets messages through
    NestedRetrieval::keepSame(report, std::move(reports));
    if (kept != ZVE_KEPT::NOTHING) reportsWithin.restoreKept();
    query.followDesign();
    renewRichText();
    editing.renewField();
    viewChanged();
    if (window) followLists(lists);
    if (window && kept != ZVE_KEPT::NOTHING) reportsWithin.needAll();
    if (!window) return;
    scrolled_.stay(isAtBeginning);
    if (isPreview() && first) stayOnPage(first, within);
}

void ControlWindow::showSameRows(Report::Object design) {
    std::unique_ptr<Crosstab> crosstab = Crosstab::of(*design);
    const bool sumsUp = crosstab && crosstab_ && crosstab_->source->count();
    if (sumsUp) crosstab->source = crosstab_->source;
    crosstab_ = std::move(crosstab);
    if (!sumsUp) {
        std::swap(*report.object, *design);  // in its place, where others know it
        nameColumns();
        return report.planAnew();
    }
    const Cell current{currentRow(), currentColumn()};
    makeCrosstab(lastMessage);
    if (window && current.row) makeCurrent({std::min(current.row, report.rows->count()), current.column});
}

void ControlWindow::showOtherRows(Report::Object design) {
    editing.drop();
    const bool takesSame =
        zveGetObjectHeader(design.get()).arguments == zveGetObjectHeader(report.object.get()).arguments;
    if (!takesSame) report.placement.arguments.clear();
    report.rows->leave(this);
    crosstab_ = Crosstab::of(*design);
    report.become(std::move(design));
    nameColumns();
    report.rows->listen(this);
    current_.reset();
    rowsReordered();
}

void ControlWindow::stayOnPage(long first, std::int64_t within) {
    preview_.scrollTo(0, clientHeight());
    showRow(first);  // the beginning of its page, at once or as soon as that is made
    if (window && report.pages.reachesRow(first)) scrollBy(static_cast<int>(within));
}

}  // namespace control

bool zveIsReadyForDesign(HWND window) {
    const auto control = control::ControlWindow::of(window);
    if (!control || !control->isBusy()) return true;
    if (control->retrieval.isRunning()) control->retrieval.stop();
    return false;
}

void zveChangeDesign(HWND window, ZVE_OBJECT* object, ZVE_KEPT kept) {
    control::Report::Object design(object);
    if (const auto control = control::ControlWindow::of(window))
        control->changeDesign(std::move(design), kept);
}
