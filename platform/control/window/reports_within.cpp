#include "control/window/reports_within.h"

#include <utility>

#include "control/dialogs/arguments.h"
#include "control/window/control_window.h"

namespace control {

constexpr UINT kPause = 20;  // while other work goes on

void ReportsWithin::forget() {
    control_.report.forgetNested();
    haveCome_ = false;
    needed_.reset();
    rowCount_ = 0;
}

void ReportsWithin::followRows() {
    forget();
    needAll();
}

void ReportsWithin::needAll() {
    haveCome_ = true;
    need(NestedRetrieval::Since::AllRows);
}

// After a reset other rows get their ids.
void ReportsWithin::rowsReordered() {
    const unsigned resets = control_.report.rows->resets();
    if (std::exchange(resets_, resets) != resets) control_.report.forgetNested();
}

const std::vector<zve::Value>* ReportsWithin::answersFor(const std::string& name,
                                                         const PZV_ARGLIST& arguments) const {
    const auto known = answers_.find(name);
    const bool isComplete = known != answers_.end() && known->second.size() == arguments.entries.size();
    return isComplete ? &known->second : nullptr;
}

std::string ReportsWithin::fetch(bool asks) {
    Retrieval& retrieval = control_.retrieval;
    NestedRetrieval nested(control_.transaction, rowCount_, retrieval.whyStopped(),
                           control_.whileRetrieving());
    const auto former = asks ? std::exchange(answers_, {}) : decltype(answers_)();
    nested.ask = [&](const std::string& name,
                     const PZV_ARGLIST& arguments) -> const std::vector<zve::Value>* {
        if (const auto* known = answersFor(name, arguments)) return known;
        if (!asks || control_.stopped()) return nullptr;
        const auto offered = former.find(name);
        auto answers = AskArguments(control_.window, name, arguments,
                                    offered == former.end() ? decltype(offered->second)() : offered->second);
        if (!answers) retrieval.stop();
        return answers ? &(answers_[name] = std::move(*answers)) : nullptr;
    };
    nested.fill(control_.report);
    haveCome_ = !control_.stopped();
    if (!haveCome_) return {};
    if (retrieval.error.empty()) retrieval.error = nested.error();
    return nested.missing();
}

// Whoever changes a cell or brings rows is still at it.
void ReportsWithin::need(NestedRetrieval::Since since) {
    const bool isKnown = needed_ && *needed_ >= since;
    if (!haveCome_ || control_.retrieval.isRunning() || isKnown || !control_.window) return;
    needed_ = since;
    SetTimer(control_.window, ControlWindow::kReportsTimer, kPause,
             [](HWND timed, UINT, std::uintptr_t, DWORD) {
                 if (const auto control = ControlWindow::of(timed)) control->reportsWithin.fetchNeeded();
             });
}

void ReportsWithin::fetchNeeded() {
    KX_TRANSACTION* const& transaction = control_.transaction;
    Report& report = control_.report;
    if (control_.isBusy() || (transaction && kxvmDbIsAtWork(*transaction))) return;
    KillTimer(control_.window, ControlWindow::kReportsTimer);
    std::string& remark = control_.retrieval.remark;
    if (!HoldsReports(report.plan)) {
        needed_.reset();
        remark.clear();
    }
    const bool areMissing = haveCome_ && !report.missingReports.why.empty();  // since the last time
    if (!needed_ && !areMissing) return;
    if (!transaction) control_.notify(ZVEN_NEEDS_TRANSACTION);
    if (!control_.window) return;
    const auto since =
        areMissing ? NestedRetrieval::Since::AllRows : needed_.value_or(NestedRetrieval::Since::NewGroups);
    needed_.reset();
    const bool isAtBeginning = !control_.query.isOpen() && GetScrollPos(control_.window, SB_VERT) == 0;
    std::string error, unanswered = remark;
    {
        const auto running = control_.retrieval.begin();
        NestedRetrieval nested(transaction, rowCount_, control_.retrieval.whyStopped(),
                               control_.whileRetrieving());
        nested.ask = [&](const std::string& name, const PZV_ARGLIST& arguments) {
            return answersFor(name, arguments);
        };
        nested.fillMissing(report, since);
        error = nested.error().empty() ? control_.retrieval.error : nested.error();
        if (since == NestedRetrieval::Since::AllRows) {
            unanswered = nested.missing();
            if (error.empty()) error = unanswered;
        }
        remark = unanswered;
    }
    report.missingReports.isWanted = false;  // who stops this wants no fewer reports than before
    if (!control_.window) return;
    // Headers that grew with them may have no room above the rows any more, and scroll now.
    if (isAtBeginning) control_.scrolledDown(SB_TOP);
    if (!control_.window) return;
    control_.updateScrollBars();
    control_.repaint();
    control_.notify(ZVEN_SCROLLED);  // other rows are in sight
    if (control_.window && !error.empty()) control_.tell(error);
}

}  // namespace control
