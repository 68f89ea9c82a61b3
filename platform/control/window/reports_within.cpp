#include "control/window/reports_within.h"

#include <utility>

#include "control/data/kept_nested.h"
#include "control/dialogs/arguments.h"
#include "control/kept_reports.h"
#include "control/window/control_window.h"
#include "engine/property/letter_case.h"
#include "scope/raised.h"

namespace control {

namespace {

constexpr UINT kPause = 20;  // while other work goes on

// Another library may have an object of the same name.
std::string PlaceOf(const std::string& name, const ZVE_OBJECT& object, const PZV_ARGLIST::Entry& argument) {
    return (object.libraries.empty() ? std::string() : object.libraries.front()) + '\n' +
           zve::lowerCase(name) + '\n' + zve::lowerCase(argument.name) + '\n' + std::to_string(argument.type);
}

}  // namespace

void ReportsWithin::forget() {
    control_.report.forgetNested();
    haveCome_ = false;
    unanswered_.clear();
    doubt_.clear();
    needed_.reset();
    rowCount_ = 0;
}

void ReportsWithin::followRows() {
    forget();
    keptByObject(false);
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

void ReportsWithin::followOrder(const NestedRetrieval::Questions& asked) {
    if (NestedRetrieval::findOutdated(control_.report, asked)) need(NestedRetrieval::Since::NewGroups);
}

void ReportsWithin::askFor(const std::string& name, const ZVE_OBJECT& object, const PZV_ARGLIST& open,
                           const Answers& former) {
    PZV_ARGLIST asked;
    std::vector<zve::Value> offered;
    for (const PZV_ARGLIST::Entry& argument : open.entries) {
        const std::string place = PlaceOf(name, object, argument);
        if (answers_.contains(place)) continue;
        asked.entries.push_back(argument);
        const auto known = former.find(place);
        offered.push_back(known == former.end() ? zve::Value() : known->second);
    }
    if (asked.entries.empty() || isCancelled_ || control_.stopped()) return;
    const auto answers = AskArguments(control_.window, name, asked, std::move(offered),
                                      HintOnDays(object, asked, control_.transaction));
    isCancelled_ = !answers;
    for (std::size_t i = 0; answers && i < answers->size(); ++i)
        answers_[PlaceOf(name, object, asked.entries[i])] = (*answers)[i];
}

NestedRetrieval::Ask ReportsWithin::asking(Asks asks) {
    isCancelled_ = false;
    return [this, asks, former = asks == Asks::PersonAnew ? std::exchange(answers_, {}) : Answers()](
               const std::string& name, const ZVE_OBJECT& object,
               const PZV_ARGLIST& open) -> std::optional<std::vector<zve::Value>> {
        if (asks != Asks::Nobody) askFor(name, object, open, former);
        std::vector<zve::Value> values;
        for (const PZV_ARGLIST::Entry& argument : open.entries) {
            const auto known = answers_.find(PlaceOf(name, object, argument));
            if (known == answers_.end()) return std::nullopt;
            values.push_back(known->second);
        }
        return values;
    };
}

void ReportsWithin::fetch(Asks asks) {
    Retrieval& retrieval = control_.retrieval;
    NestedRetrieval nested(control_.transaction, rowCount_, retrieval.whyStopped(),
                           control_.whileRetrieving());
    nested.ask = asking(asks);
    nested.fill(control_.report);
    haveCome_ = !control_.stopped();
    if (!haveCome_) return;
    if (retrieval.error.empty()) retrieval.error = nested.error();
    unanswered_ = nested.missing();
    doubt_ = nested.doubt();
}

void ReportsWithin::restoreKept() {
    if (areKept_) RestoreNested(control_.report.object->object, control_.report);
}

bool ReportsWithin::haveCome() const {
    return haveCome_ || (areKept_ && zveKeepsReports(control_.report.object->object));
}

// Whoever changes a cell or brings rows is still at it.
void ReportsWithin::need(NestedRetrieval::Since since) {
    const bool isKnown = needed_ && *needed_ >= since;
    const bool comeAnyway = control_.retrieval.isRunning() && !isFetchingNeeded_;
    if (!haveCome() || comeAnyway || isKnown || !control_.window) return;
    needed_ = since;
    SetTimer(control_.window, ControlWindow::kReportsTimer, kPause,
             [](HWND timed, UINT, std::uintptr_t, DWORD) {
                 if (const auto control = ControlWindow::of(timed)) control->reportsWithin.fetchNeeded();
             });
}

std::string ReportsWithin::objection() const {
    const bool stillCome = areNeeded() || control_.retrieval.isRunning();
    return stillCome ? "The reports within the rows have not come yet." : control_.report.objectionWithin();
}

bool ReportsWithin::ask() {
    isCancelled_ = false;
    if (!unanswered_.empty()) needAll();
    fetchNeeded(Asks::Person);
    if (isCancelled_) control_.lastMessage.clear();
    return !isCancelled_;
}

void ReportsWithin::fetchNeeded(Asks asks) {
    KX_TRANSACTION* const& transaction = control_.transaction;
    Report& report = control_.report;
    if (control_.isBusy() || (transaction && kxvmDbIsAtWork(*transaction))) return;
    KillTimer(control_.window, ControlWindow::kReportsTimer);
    if (!HoldsReports(report.plan)) {
        needed_.reset();
        unanswered_.clear();
        doubt_.clear();
    }
    const bool areMissing = haveCome_ && !report.missingReports.why.empty();  // since the last time
    if (!needed_ && !areMissing) return;
    auto since =
        areMissing ? NestedRetrieval::Since::AllRows : needed_.value_or(NestedRetrieval::Since::NewGroups);
    if (since == NestedRetrieval::Since::AllRows) restoreKept();
    // What else lacks in a file whoever saved it did without.
    if (!haveCome_) since = NestedRetrieval::Since::NewGroups;
    if (!transaction) control_.notify(ZVEN_NEEDS_TRANSACTION);
    if (!control_.window) return;
    needed_.reset();
    const bool isAtBeginning =
        !control_.isPreview() && !control_.query.isOpen() && GetScrollPos(control_.window, SB_VERT) == 0;
    std::string error;
    {
        const auto running = control_.retrieval.begin();
        const scope::Raised fetching(isFetchingNeeded_);
        NestedRetrieval nested(transaction, rowCount_, control_.retrieval.whyStopped(),
                               control_.whileRetrieving());
        nested.ask = asking(asks);
        nested.fillMissing(report, since);
        error = nested.error().empty() ? control_.retrieval.error : nested.error();
        const auto note = [&](std::string& known, const std::string& now) {
            if (since != NestedRetrieval::Since::AllRows && !known.empty()) return;
            known = now;
            if (error.empty() && !isCancelled_) error = known;
        };
        note(unanswered_, nested.missing());
        note(doubt_, nested.doubt());
    }
    // Who stops this wants no fewer reports than before. New rows of a file may do without.
    const zve::Object& object = report.object->object;
    report.missingReports.isWanted = areKept_ && (!haveCome_ || AnswersAll(object));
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
