// A retrieval runs inside one call and lets messages through: the first page shows at once, and a stop keeps
// what came.
#include <algorithm>
#include <optional>
#include <utility>

#include "control/data/arrivals.h"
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
constexpr const char* kStillCome = "The rows still come.";  // to others who show them

// With the next row, which nearly always comes at once.
class Patience {
  public:
    bool isLeft() {
        const DWORD now = GetTickCount();
        if (!begun_) begun_ = now;
        return now - *begun_ <= kMost;
    }

  private:
    static constexpr DWORD kMost = 100;
    std::optional<DWORD> begun_;
};

// The last row may have come right before a stop.
bool IsAtEnd(KX_DBCURSOR& cursor) {
    Patience patience;
    bool isLate = false;
    kxvmDbWhileWaiting(cursor, [&] { return !(isLate = !patience.isLeft()); });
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
    // A read that ends amid a row can't go on.
    Patience patience;
    kxvmDbWhileWaiting(*cursor, [&] {
        lookout.lookIfDue();
        return mayBringMore() || (hasWaited && mayWaitOn() && patience.isLeft());
    });
    const std::vector<int> columns =
        crosstab_ ? crosstab_->sourceColumns() : zve::filledColumns(report.object->object);
    Arrivals arrivals(*rows, columns, [&] {
        if (notify(ZVEN_RETRIEVE_ROW).action == 1) retrieval.stop();
        if (!mayBringMore()) return false;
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
        const bool isEnough = !stopped() && wanted == Wanted::Ahead && scrolled_.reachFarDown();
        if (isEnough && kxvmDbHasMore(*cursor)) {
            rows->missing = {.waiting = cursor};
            FreeFile(window);
            return true;
        }
    }
    if (fetched == KXDB_FAILED && !stopped()) retrieval.error = kxvmDbCursorError(*cursor).text;
    rows->missing = missingAfter(cursor, fetched, hasWaited);
    if (window && rows->missing.waiting) FreeFile(window);
    rows->tellArrived();
    return false;
}

// Who stops other work, for which the rest was fetched, keeps what he had.
bool ControlWindow::mayWaitOn() const {
    return retrieval.whyStopped().empty() || !window;
}

zve::Missing ControlWindow::missingAfter(const KX_DBCURSOROWNER& cursor, KX_DBFETCHED fetched,
                                         bool hasWaited) const {
    if (fetched == KXDB_FAILED) return {.why = "Not all rows came: " + kxvmDbCursorError(*cursor).text};
    if (!stopped()) return {};
    if (hasWaited && fetched == KXDB_MORE && mayWaitOn()) return {.waiting = cursor};
    if (fetched == KXDB_MORE && IsAtEnd(*cursor)) return {};
    zve::Missing missing = retrieval.missing();
    missing.isWanted &= !hasWaited;
    return missing;
}

void ControlWindow::endRetrieve(std::string why) {
    if (retrieval.isRunning()) return retrieval.stop(std::move(why));
    if (!retrieved().missing.waiting) return;
    retrieved().missing = MissingSince(why);
    retrieved().missing.isWanted = false;  // nobody saw rows come that he could have enough of
    endWaiting();
}

bool ControlWindow::makeCrosstab(Crosstab& made, const MayGoOn& goesOn, std::string& error) {
    const auto lasting = work.begin();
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
    const MayGoOn looks = whileOpen();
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
    std::string& error = retrieval.error;
    if (!transaction)
        error = "There is no connection to a database.";
    else if (!HasSource(header) && !report.isComposite())
        error = "The object has nothing to retrieve from.";
    if (!error.empty() || report.isComposite()) return reads;
    reads.rows = OpenRows(*transaction, *report.object, report.placement.arguments, query.criteria(), error);
    if (reads.rows) reads.dropDowns = OpenDropDowns(*report.object, *transaction);
    return reads;
}

bool ControlWindow::ask(const PZVT_ARGVALUES* values, const PZV_ARGLIST& arguments, bool asksAnew) {
    std::vector<zve::Value>& known = report.placement.arguments;
    const std::size_t needed = arguments.entries.size();
    const bool asks = !values && needed && (asksAnew || known.size() != needed);
    const std::string hint = asks ? HintOnDays(*report.object, arguments, transaction) : std::string();
    auto answers = asks ? AskArguments(window, GetWindowText(window), arguments, known, hint) : std::nullopt;
    if (!window || (asks && !answers) || !query.prompt(asksAnew)) return false;
    if (values) known = values->values;
    if (answers) known = std::move(*answers);
    return true;
}

ControlWindow::Came ControlWindow::bringRows(const PZVT_ARGVALUES* values, bool asksAnew) {
    const auto running = retrieval.begin();
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
    if (!window || !ask(values, header.arguments, asksAnew)) return Came::Nothing;
    Reads reads = openReads(header);
    if (!retrieval.error.empty()) return Came::Nothing;
    acceptRichText();  // of a row that is about to go
    reportsWithin.forget();
    reportsWithin.keptByObject(false);
    if (reads.rows) {
        if (retrieved().missing.waiting) notify(ZVEN_RETRIEVE_END);  // of the former ones
        retrieved().reset();
        retrieved().missing.why = kStillCome;
    }
    formerSort.reset();
    formerFilter.reset();
    tableDefaults_.reset();
    scrolled_.goTo({});
    if (notify(ZVEN_RETRIEVE_START).action == 1) retrieval.stop();
    const std::string unread =
        stopped() ? std::string() : FillDropDowns(report, reads.dropDowns, whileRetrieving());
    if (retrieval.error.empty()) retrieval.error = unread;
    if (window) editing.lists.keep(std::move(reads.dropDowns));
    if (reads.rows && stopped()) retrieved().missing = retrieval.missing();
    const bool isScrolled = !isPreview() && !report.richText;
    const Wanted wanted =
        isScrolled && query.order().empty() && MayWait(*report.object) ? Wanted::Ahead : Wanted::All;
    if (!stopped() && reads.rows && fetch(reads.rows, wanted)) return Came::Some;
    if (crosstab_) makeCrosstab(retrieval.error);
    orderAsRetrieved(header);
    // A composite consists of them.
    const bool asks = !values && report.isComposite();
    reportsWithin.fetch(asksAnew ? Asks::PersonAnew : asks ? Asks::Person : Asks::Nobody);
    return Came::All;
}

long ControlWindow::retrieve(const PZVT_ARGVALUES* values, bool asksAnew) {
    if (isBusy()) return -1;
    lastMessage.clear();
    if (!query.finish() || !window) return -1;
    const Came came = bringRows(values, asksAnew);
    // Whoever hears of it may retrieve again.
    const std::string error = retrieval.error, remark = reportsWithin.remark();
    if (window && came != Came::Nothing) isPreview() ? showFromStart() : showArrived();
    if (!error.empty() && came != Came::Some) tell(error);
    if (came == Came::All) notify(ZVEN_RETRIEVE_END);
    lastMessage = error;
    if (came == Came::Some) return report.rows->count();
    if (came == Came::Nothing || !error.empty()) return -1;
    if (!remark.empty()) tell(remark);
    lastMessage.clear();  // nothing has failed
    if (const std::string name = report.reportCutShort(); !name.empty())
        lastMessage = "The report \"" + name +
                      "\" stands on each page, where there is no room for all its rows. Place it in another "
                      "band to see them all.";
    return report.rows->count();
}

// Also what came before a stop; another one ends the sorting.
void ControlWindow::orderAsRetrieved(const ZVE_OBJECTHEADER& header) {
    const auto uppermost = [this] {
        const long row = isPreview() ? 0 : firstVisibleRow();
        return row > 0 ? report.rows->id(row) : zve::RowId();
    };
    const zve::RowId before = uppermost();
    const int stops = retrieval.stops();
    const MayGoOn looks = whileOpen();
    {
        const auto lasting = work.beginKeepingPlaces();
        const Placement::InSlices slices(report.placement, looks);
        FilterRows(report, header.filter, looks);
        bool isCut = false;
        sortBy(query.order(), [&] { return !(isCut = !looks() || retrieval.stops() > stops); });
        if (isCut) report.rows->unarranged = "The sorting was cancelled. The rows are not sorted.";
    }
    if (!window) return;
    rowsRenewed();
    if (uppermost() == before) return;
    scrolled_.goTo({});
    showRow(currentRow());
}

void ControlWindow::showFromStart() {
    scrolled_.goTo({});
    if (isPreview()) preview_.scrollTo(0, clientHeight());
    showArrived();
}

// Who has scrolled, or was typing, before all had come goes on there.
void ControlWindow::showArrived() {
    if (!currentRow())
        needCurrentRow(std::max(firstVisibleRow(), 1L));
    else if (editing.hasTypedText())
        editing.renewField();
    else
        editing.refresh();
    showRichText();
    updateScrollBars();
    repaint();
}

}  // namespace control
