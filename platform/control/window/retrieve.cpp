// A retrieval runs inside one call and lets messages through: the first page shows at once, and a stop keeps
// what came.
#include <chrono>

#include "control/data/arrivals.h"
#include "control/data/nested.h"
#include "control/data/order.h"
#include "control/data/statement.h"
#include "control/dialogs/arguments.h"
#include "control/window/control_window.h"

namespace control {
namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr long kFirstPage = 64;
constexpr auto kPatience = 50ms;

}  // namespace

// Messages are looked at after the first page, and then so often that the program lives.
void ControlWindow::fetch(KX_DBCURSOR& cursor) {
    const std::shared_ptr<zve::Rows> rows = crosstab_ ? crosstab_->source : report.rows;
    auto last = Clock::now();
    bool firstPageShown = false;
    const auto look = [&] {
        PumpMessages();
        last = Clock::now();
    };
    kxvmDbWhileWaiting(cursor, [&] {
        if (Clock::now() - last > kPatience) look();
        return !stopped();
    });
    const std::vector<int> columns =
        crosstab_ ? crosstab_->sourceColumns() : FilledColumns(report.object->object);
    Arrivals arrivals(*rows, columns, [&] {
        if (notify(ZVEN_RETRIEVE_ROW).action == 1) stopped_ = true;
        if (stopped()) return false;
        if (!firstPageShown) return rows->count() < kFirstPage;
        return rows->count() % kFirstPage != 0 || Clock::now() - last < kPatience;
    });
    KX_DBFETCHED fetched = KXDB_MORE;
    while (!stopped() && (fetched = kxvmDbFetchRows(cursor, arrivals)) == KXDB_MORE) {
        rows->tellArrived();
        firstPageShown = true;
        look();
    }
    rows->tellArrived();
    if (fetched == KXDB_FAILED && !stopped()) lastMessage = kxvmDbCursorError(cursor).text;
}

// Who stopped the retrieval wants to see what came.
void ControlWindow::makeCrosstab() {
    auto last = Clock::now();
    const auto look = [&] {
        if (Clock::now() - last > kPatience) {
            PumpMessages();
            last = Clock::now();
        }
        return window != nullptr;
    };
    report.rows->leave(this);
    crosstab_->make(report, look);
    report.rows->listen(this);
    current_.reset();
    selected_.clear();
}

// Why nothing can be retrieved; empty when something can.
std::string ControlWindow::obstacle(const ZVE_OBJECTHEADER& header) const {
    if (header.dataSource != ZVE_DATASOURCE::SELECT && !report.isComposite())
        return "The object has no SELECT to retrieve from.";
    return transaction ? std::string() : "There is no connection to a database.";
}

long ControlWindow::retrieve(const PZVT_ARGVALUES* values) {
    if (retrieving_) return -1;
    retrieving_ = true;
    stopped_ = false;
    if (!transaction) notify(ZVEN_NEEDS_TRANSACTION);
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(report.object.get());
    const bool asks = !values && !header.arguments.entries.empty();
    const auto answers = asks ? AskArguments(window, header.arguments) : std::nullopt;
    if (!window || (asks && !answers)) return retrieving_ = false, -1;
    report.sheet.arguments = values ? values->values : answers.value_or(std::vector<zve::Value>());
    const Statement statement = BindArguments(header.retrieve, header.arguments, report.sheet.arguments);
    lastMessage = obstacle(header);
    if (lastMessage.empty()) lastMessage = statement.error;
    KX_DBCURSOROWNER cursor;
    std::vector<DropDown> dropDowns;
    if (lastMessage.empty() && !report.isComposite()) {
        // The reads are opened before anybody hears of them: they go on without the transaction record.
        dropDowns = OpenDropDowns(*report.object, *transaction);
        cursor = kxvmDbOpen(*transaction, statement.sql, statement.values);
        if (!cursor) lastMessage = transaction->errorText;
    }
    if (!lastMessage.empty()) {
        retrieving_ = false;
        tell(lastMessage);
        return -1;
    }
    report.forgetNested();
    if (cursor && report.letter) report.letter->forgetWritten();
    if (cursor) (crosstab_ ? crosstab_->source : report.rows)->reset();
    if (notify(ZVEN_RETRIEVE_START).action == 1) stopped_ = true;
    if (!stopped()) FillDropDowns(report, dropDowns, [&] { return !stopped(); });
    if (window) editing.lists.keep(std::move(dropDowns));
    if (!stopped() && cursor) fetch(*cursor);
    if (crosstab_) makeCrosstab();
    FilterRows(report, header.filter);
    SortRows(report, header.sort);
    fetchNested(!values);
    retrieving_ = false;
    finishRetrieval();
    return lastMessage.empty() ? report.rows->count() : -1;
}

void ControlWindow::fetchNested(bool asks) {
    auto last = Clock::now();
    nestedRows_ = 0;
    NestedRetrieval nested(transaction, nestedRows_, [&] {
        if (Clock::now() - last > kPatience) {
            PumpMessages();
            last = Clock::now();
        }
        return !stopped();
    });
    nested.ask = [&](const PZV_ARGLIST& arguments) {
        return !asks || stopped() ? std::nullopt : AskArguments(window, arguments);
    };
    nested.fill(report);
    if (lastMessage.empty() && !stopped()) lastMessage = nested.error();
}

void ControlWindow::showFromStart() {
    topSlot_ = offset_ = 0;
    if (report.rows->count() && !currentRow()) current_ = report.rows->id(1);
    editing.refresh();
    showLetter();
    updateScrollBars();
    repaint();
}

void ControlWindow::finishRetrieval() {
    if (!window) return;
    showFromStart();
    if (!lastMessage.empty()) tell(lastMessage);
    notify(ZVEN_RETRIEVE_END);
}

}  // namespace control
