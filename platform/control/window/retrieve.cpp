// A retrieval runs inside one call and lets messages through: the first page shows at once, and a stop keeps
// what came.
#include <utility>

#include "control/data/arrivals.h"
#include "control/data/missing.h"
#include "control/data/nested.h"
#include "control/data/retrieval_statement.h"
#include "control/data/sort_and_filter.h"
#include "control/dialogs/arguments.h"
#include "control/dialogs/progress.h"
#include "control/window/as_needed.h"
#include "control/window/control_window.h"
#include "engine/source/saved_rows_refit.h"
#include "scope/raised.h"

namespace control {
namespace {

constexpr long kFirstPage = 64;
constexpr UINT kReportsPause = 20;                          // while other work goes on
constexpr const char* kStillCome = "The rows still come.";  // to others who show them

// The last row may have come right before a stop.
bool IsAtEnd(KX_DBCURSOR& cursor) {
    constexpr DWORD kPatience = 100;
    const DWORD begun = GetTickCount();
    bool isLate = false;
    kxvmDbWhileWaiting(cursor, [&] { return !(isLate = GetTickCount() - begun > kPatience); });
    const bool isAtEnd = !kxvmDbHasMore(cursor) && !isLate && !kxvmDbCursorError(cursor).code;
    kxvmDbWhileWaiting(cursor, {});
    return isAtEnd;
}

}  // namespace

// Messages are looked at after the first page, and then so often that the program lives. True: there is
// enough for now, and there may be more.
bool ControlWindow::fetch(const KX_DBCURSOROWNER& cursor, Wanted wanted) {
    const std::shared_ptr<zve::Rows> rows = crosstab_ ? crosstab_->source : report.rows;
    // Only the end of the read says that nothing is missing.
    const bool hasWaited = std::exchange(rows->missing, {.why = kStillCome}).waiting != nullptr;
    Lookout lookout;
    bool firstPageShown = rows->count() > 0;
    kxvmDbWhileWaiting(*cursor, [&] {
        lookout.lookIfDue();
        return !stopped();
    });
    const std::vector<int> columns =
        crosstab_ ? crosstab_->sourceColumns() : zve::filledColumns(report.object->object);
    Arrivals arrivals(*rows, columns, [&] {
        if (notify(ZVEN_RETRIEVE_ROW).action == 1) retrieval_.isStopped = true;
        if (stopped()) return false;
        if (!firstPageShown) return rows->count() < kFirstPage;
        if (rows->count() % kFirstPage != 0) return true;
        return wanted == Wanted::All && !lookout.isDue();
    });
    KX_DBFETCHED fetched = KXDB_MORE;
    while (!stopped() && (fetched = kxvmDbFetchRows(*cursor, arrivals)) == KXDB_MORE) {
        rows->tellArrived();
        // Nobody scrolls before the first page shows.
        if (std::exchange(firstPageShown, true) && !isPreview()) updateScrollBars();
        lookout.look();
        const bool isEnough = !stopped() && wanted == Wanted::Ahead && hasRowsAhead();
        if (isEnough && kxvmDbHasMore(*cursor)) {
            rows->missing = {.waiting = cursor};
            return true;
        }
    }
    if (fetched == KXDB_FAILED && !stopped()) retrieval_.error = kxvmDbCursorError(*cursor).text;
    rows->missing = missingAfter(cursor, fetched, hasWaited);
    rows->tellArrived();
    return false;
}

zve::Missing ControlWindow::missingAfter(const KX_DBCURSOROWNER& cursor, KX_DBFETCHED fetched,
                                         bool hasWaited) const {
    if (fetched == KXDB_FAILED) return {.why = "Not all rows came: " + kxvmDbCursorError(*cursor).text};
    if (!stopped()) return {};
    // Who stops other work, for which the rest was fetched, keeps what he had.
    if (hasWaited && fetched == KXDB_MORE && (retrieval_.whyStopped.empty() || !window))
        return {.waiting = cursor};
    if (fetched == KXDB_MORE && IsAtEnd(*cursor)) return {};
    zve::Missing missing = MissingSince(retrieval_.whyStopped);
    missing.isWanted &= !hasWaited;
    return missing;
}

void ControlWindow::endRetrieve(std::string why) {
    if (!retrieval_.isRunning || !retrieval_.isStopped) retrieval_.whyStopped = std::move(why);
    retrieval_.isStopped = true;
    if (retrieval_.isRunning || !retrieved().missing.waiting) return;
    retrieved().missing = MissingSince(retrieval_.whyStopped);
    retrieved().missing.isWanted = false;  // nobody saw rows come that he could have enough of
    endWaiting();
}

bool ControlWindow::makeCrosstab(Crosstab& made, const MayGoOn& goesOn, std::string& error) {
    const scope::Raised busy(busy_);
    editing.drop();
    report.rows->leave(this);
    const bool isMade = made.make(report, goesOn, error);
    report.rows->listen(this);
    if (!isMade) return false;
    current_.reset();
    selected_.clear();
    if (window) editing.objectChanged();
    return true;
}

// Who stopped the retrieval wants to see what came.
void ControlWindow::makeCrosstab(std::string& error) {
    Lookout lookout;
    const auto looks = [&] { return lookout.lookIfDue(), window != nullptr; };
    if (makeCrosstab(*crosstab_, looks, error) || !window) return;
    // It would be too large. The rows stay, so that another one can be made of them.
    const auto source = std::exchange(crosstab_->source, EmptyRows(crosstab_->described.object));
    makeCrosstab(*crosstab_, looks, error);
    crosstab_->source = source;
}

// They are opened before anybody hears of them: they go on without the transaction record. What can't be
// opened says so as the retrieval's error.
ControlWindow::Reads ControlWindow::openReads(const ZVE_OBJECTHEADER& header) {
    Reads reads;
    std::string& error = retrieval_.error;
    if (!transaction)
        error = "There is no connection to a database.";
    else if (!HasSource(header) && !report.isComposite())
        error = "The object has nothing to retrieve from.";
    if (!error.empty() || report.isComposite()) return reads;
    reads.rows = OpenRows(*transaction, *report.object, report.placement.arguments, query.criteria(), error);
    if (reads.rows) reads.dropDowns = OpenDropDowns(*report.object, *transaction);
    return reads;
}

bool ControlWindow::ask(const PZVT_ARGVALUES* values, const PZV_ARGLIST& arguments) {
    const bool asks = !values && !arguments.entries.empty();
    const auto answers =
        asks ? AskArguments(window, GetWindowText(window), arguments, report.placement.arguments)
             : std::nullopt;
    if (!window || (asks && !answers) || !query.prompt(!values || values->asksWithin)) return false;
    report.placement.arguments = values ? values->values : answers.value_or(std::vector<zve::Value>());
    return true;
}

long ControlWindow::retrieve(const PZVT_ARGVALUES* values) {
    if (isBusy()) return -1;
    lastMessage.clear();
    if (!query.finish() || !window) return -1;
    retrieval_.begin();
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
    if (!window || !ask(values, header.arguments)) {
        retrieval_.isRunning = false;
        return -1;
    }
    Reads reads = openReads(header);
    if (!retrieval_.error.empty()) {
        retrieval_.isRunning = false;
        tell(retrieval_.error);
        return -1;
    }
    takeRichText();  // of a row that is about to go
    report.forgetNested();
    hasReports_ = false;
    neededReports_.reset();
    if (reads.rows) {
        if (retrieved().missing.waiting) notify(ZVEN_RETRIEVE_END);  // of the former ones
        retrieved().reset();
        retrieved().missing.why = kStillCome;
    }
    formerSort.reset();
    formerFilter.reset();
    topSlot_ = offset_ = 0;
    if (notify(ZVEN_RETRIEVE_START).action == 1) retrieval_.isStopped = true;
    Lookout lookout;
    if (!stopped())
        retrieval_.error = FillDropDowns(report, reads.dropDowns, [&] {
            lookout.lookIfDue();
            return !stopped();
        });
    if (window) editing.lists.keep(std::move(reads.dropDowns));
    if (reads.rows && stopped()) retrieved().missing = MissingSince(retrieval_.whyStopped);
    const bool isScrolled = !isPreview() && !report.richText;
    const Wanted wanted =
        isScrolled && query.order().empty() && MayWait(*report.object) ? Wanted::Ahead : Wanted::All;
    if (!stopped() && reads.rows && fetch(reads.rows, wanted)) {
        retrieval_.isRunning = false;
        showFromStart();
        lastMessage = retrieval_.error;
        return report.rows->count();
    }
    if (crosstab_) makeCrosstab(retrieval_.error);
    orderAsRetrieved(header);
    const std::string missing = fetchNested(!values || values->asksWithin);
    retrieval_.isRunning = false;
    finishRetrieval();
    lastMessage = retrieval_.error;
    if (!lastMessage.empty()) return -1;
    if (window && !missing.empty()) tell(missing);
    lastMessage.clear();  // nothing has failed
    if (const std::string name = report.reportCutShort(); !name.empty())
        lastMessage = "The report \"" + name +
                      "\" stands on each page, where there is no room for all its rows. Place it in another "
                      "band to see them all.";
    return report.rows->count();
}

// Also what came before a stop; another one ends the sorting.
void ControlWindow::orderAsRetrieved(const ZVE_OBJECTHEADER& header) {
    const bool wasStopped = std::exchange(retrieval_.isStopped, false);
    Lookout lookout;
    const auto looks = [&] { return lookout.lookIfDue(), window != nullptr; };
    {
        const scope::Raised ordering(ordering_);
        const Placement::InSlices slices(report.placement, looks);
        FilterRows(report, header.filter, looks);
        const std::vector<ZVE_SORTKEY> order = query.order().empty() ? header.sort : query.order();
        bool isCut = false;
        sortBy(order, [&] { return !(isCut = !looks() || retrieval_.isStopped); });
        if (isCut) report.rows->unarranged = "The sorting was cancelled. The rows are not sorted.";
    }
    retrieval_.isStopped |= wasStopped;
    if (window) rowsReordered();
}

const std::vector<zve::Value>* ControlWindow::answersFor(const std::string& within,
                                                         const PZV_ARGLIST& arguments) const {
    const auto known = nestedAnswers.find(within);
    const bool isComplete = known != nestedAnswers.end() && known->second.size() == arguments.entries.size();
    return isComplete ? &known->second : nullptr;
}

// Whoever changes a cell or brings rows is still at it.
void ControlWindow::needReports(NestedRetrieval::Since since) {
    const bool isKnown = neededReports_ && *neededReports_ >= since;
    if (!hasReports_ || retrieval_.isRunning || isKnown || !window) return;
    neededReports_ = since;
    SetTimer(window, kReportsTimer, kReportsPause, [](HWND timed, UINT, std::uintptr_t, DWORD) {
        if (const auto control = ControlWindow::of(timed)) control->fetchNeededReports();
    });
}

void ControlWindow::fetchNeededReports() {
    if (isBusy() || (transaction && kxvmDbIsAtWork(*transaction))) return;
    KillTimer(window, kReportsTimer);
    const bool areMissing = hasReports_ && !report.missingReports.why.empty();  // since the last time
    if (!neededReports_ && !areMissing) return;
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    if (!window) return;
    const auto since = areMissing ? NestedRetrieval::Since::AllRows : *neededReports_;
    neededReports_.reset();
    const bool wasStopped = std::exchange(retrieval_.isStopped, false);
    retrieval_.whyStopped.clear();
    Lookout lookout;
    NestedRetrieval nested(transaction, nestedRows_, retrieval_.whyStopped, [&] {
        lookout.lookIfDue();
        return !stopped();
    });
    nested.ask = [&](const std::string& name, const PZV_ARGLIST& arguments) {
        return answersFor(name, arguments);
    };
    {
        const scope::Raised retrieving(retrieval_.isRunning);
        nested.fillMissing(report, since);
    }
    retrieval_.isStopped |= wasStopped;
    report.missingReports.isWanted = false;  // who stops this wants no fewer reports than before
    if (!window) return;
    updateScrollBars();
    repaint();
    if (!nested.error().empty()) tell(nested.error());
}

std::string ControlWindow::fetchNested(bool asks) {
    Lookout lookout;
    nestedRows_ = 0;
    NestedRetrieval nested(transaction, nestedRows_, retrieval_.whyStopped, [&] {
        lookout.lookIfDue();
        return !stopped();
    });
    const auto former = asks ? std::exchange(nestedAnswers, {}) : decltype(nestedAnswers)();
    nested.ask = [&](const std::string& name,
                     const PZV_ARGLIST& arguments) -> const std::vector<zve::Value>* {
        if (const auto* known = answersFor(name, arguments)) return known;
        if (!asks || stopped()) return nullptr;
        const auto offered = former.find(name);
        auto answers = AskArguments(window, name, arguments,
                                    offered == former.end() ? decltype(offered->second)() : offered->second);
        if (!answers) retrieval_.isStopped = true;
        return answers ? &(nestedAnswers[name] = std::move(*answers)) : nullptr;
    };
    nested.fill(report);
    hasReports_ = !stopped();
    if (retrieval_.error.empty() && !stopped()) retrieval_.error = nested.error();
    return stopped() ? std::string() : nested.missing();
}

void ControlWindow::showFromStart() {
    topSlot_ = offset_ = 0;
    if (isPreview()) preview_.scrollTo(0, clientHeight());
    if (currentRow())
        editing.refresh();
    else
        needCurrentRow(1);
    showRichText();
    updateScrollBars();
    repaint();
}

void ControlWindow::finishRetrieval() {
    if (!window) return;
    showFromStart();
    if (!retrieval_.error.empty()) tell(retrieval_.error);
    notify(ZVEN_RETRIEVE_END);
}

}  // namespace control
