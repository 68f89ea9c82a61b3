// Rows come within one call that lets messages through: a person may stop it, and limits may.
#include <algorithm>
#include <utility>

#include "control/all_rows.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "painter/editing/group_order.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/parts/design.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/preview/running.h"
#include "views/turn_pages.h"

namespace {

constexpr std::uintptr_t kTimeLimit = 2;
constexpr DWORD kTellsEvery = 100;

void TellArrived(PZVT_RUNWINDOW& run, long arrived) {
    run.lastTold = GetTickCount();
    const long nested = arrived && run.control ? zveSendMessage(run.control, ZVEM_NESTED_COUNT, 0, 0) : 0;
    const std::string counts[] = {std::to_string(arrived), std::to_string(nested)};
    kxsysMessageById(run.app, zvResources(),
                     nested > 0 ? texts::kRowsRetrievedWithNested : texts::kRowsRetrieved,
                     run.followsDesign ? KXMSG_PASSING : KXMSG_PLAIN, counts);
}

// While it lives, the button that retrieves cancels. The document may go first.
class Retrieval {
  public:
    explicit Retrieval(PZVT_RUNWINDOW& run) : run_(run), document_(run.document) {
        run.governor = pzvReportGovernorValues(run.app);
        run.limitHit = false;
        run.retrieving = true;
        kxsysSwapCommand(run.app, document_, IDM_RETRIEVE, IDM_CANCEL_RETRIEVE);
        kxsysSetCommandState(run.app, document_, IDM_CANCEL_RETRIEVE, KXCMD_ENABLED);
        TellArrived(run, 0);
    }
    ~Retrieval() {
        run_.retrieving = false;
        if (run_.window) KillTimer(run_.window, kTimeLimit);
        kxsysSwapCommand(run_.app, document_, IDM_CANCEL_RETRIEVE, IDM_RETRIEVE);
        if (run_.window) pzvtShowReady(run_);
    }
    Retrieval(const Retrieval&) = delete;
    Retrieval& operator=(const Retrieval&) = delete;

  private:
    PZVT_RUNWINDOW& run_;
    HWND document_;
};

std::string TimeText(const zve::Time& time) {
    return zve::plainText(zve::Time{time.hour, time.minute, time.second});
}

// The rows keep why the others are missing: a limit may also end those that come later.
void EndAtLimit(PZVT_RUNWINDOW& run, unsigned textId, const std::string& limit) {
    run.limitHit = true;
    zveEndRetrieve(run.control, pzvFormatFromId(textId, {limit}));
}

// Unless all rows had come by then.
void TellLimit(const PZVT_RUNWINDOW& run) {
    if (run.limitHit && !zveFetchAll(run.control) && run.window)
        MessageBox(run.window, zveLastMessage(run.control), run.title, MB_ICONHAND);
}

}  // namespace

bool pzvtConnect(PZVT_RUNWINDOW& run) {
    const bool isConnected = run.connected.need(run.app, run.title, run.window);
    if (run.control) zveSetTransObject(run.control, run.app->transaction);
    return run.window && isConnected;
}

void pzvtDisconnecting(PZVT_RUNWINDOW& run) {
    run.connected.wasEnded();
    if (run.control) zveSendMessage(run.control, ZVEM_TRANSACTION_GONE, 0, 0);
}

bool pzvtHasDataSource(const ZVE_OBJECT& object) {
    const ZVE_DATASOURCE source = zveGetObjectHeader(&object).dataSource;
    return source == ZVE_DATASOURCE::SELECT || source == ZVE_DATASOURCE::PROCEDURE ||
           pzvGetObjectStyle(&object) == PZV_STYLE::COMPOSITE;
}

bool pzvtHasDataSource(const PZVT_RUNWINDOW& run) {
    return run.control && (run.flags & PZVT_ADHOC || pzvtHasDataSource(*zveGetControlObject(run.control)));
}

bool pzvtHasRows(const PZVT_RUNWINDOW& run) {
    return zveSendMessage(run.control, ZVEM_ROW_COUNT, 0, 0) > 0 ||
           zveSendMessage(run.control, ZVEM_FILTERED_COUNT, 0, 0) > 0;
}

bool pzvtRetrieve(PZVT_RUNWINDOW& run) {
    if (run.retrieving || !pzvtHasDataSource(run) || !pzvtConnect(run)) return false;
    const HWND control = run.control;
    const std::vector<ZVE_SORTKEY> order = zveOrderOfRows(control);
    bool retrieved = false;
    {
        const Retrieval retrieval(run);
        const auto values = run.arguments ? reinterpret_cast<LPARAM>(&*run.arguments) : 0;
        const WPARAM answers = run.takesAnswers ? ZVE_KNOWN_ANSWERS : 1;
        retrieved = zveSendMessage(control, ZVEM_RETRIEVE, answers, values) >= 0;
    }
    if (!run.window) return false;
    // The former ones went before an error, and none came.
    if (!retrieved && !pzvtHasRows(run) && !pzvtHasUnsavedRows(run)) run.rows = {};
    std::string told = zveLastMessage(control);
    if (!retrieved && !told.empty() && !run.name.empty()) told = run.name + ": " + told;
    if (retrieved) {
        pzvtRowsReordered(run);
        pzvtRetainRows(run);
    }
    // Another database has all that is open retrieved anew, and may lack the tables of what was there before.
    if (std::exchange(run.hasOtherDatabase, false) && !retrieved)
        kxsysMessageById(run.app, zvResources(), texts::kPlainText, KXMSG_WARNING, {&told, 1});
    else if (!told.empty())
        MessageBox(run.window, told, run.title, MB_ICONEXCLAMATION);
    if (run.window && run.control && retrieved)
        pzvTellMissingObjects(run.document, run.title, *zveGetControlObject(run.control), PZV_WITHIN::ALL);
    if (run.window) TellLimit(run);
    if (run.window && zveOrderOfRows(run.control) != order)
        pzvTellSplitGroups(run.app, run.window, run.title, run.control);
    if (run.window) pzvtShowStatus(run);
    return run.window && retrieved;
}

bool pzvtCameToNothing(const PZVT_RUNWINDOW& run) {
    return !pzvtHasRows(run) && zveLacksRows(run.control);
}

void pzvtFetchWaiting(PZVT_RUNWINDOW& run) {
    {
        const Retrieval retrieval(run);
        zveFetchRows(run.control);
    }
    if (run.window) pzvtShowStatus(run);
}

void pzvtRetrievalStarted(PZVT_RUNWINDOW& run) {
    // The former rows are gone, also when an error ends those that come.
    run.arrived = 0;
    const KX_TRANSACTION* const from = run.app->transaction;
    run.rows = from ? preview::ShownRows::retrieved(from->login) : preview::ShownRows();
    const zve::Time& limit = run.governor.timeLimit;
    const unsigned seconds = (limit.hour * 60u + limit.minute) * 60u + limit.second;
    if (run.retrieving && run.governor.time > 0)
        SetTimer(run.window, kTimeLimit, std::max(seconds, 1u) * 1000, nullptr);
}

void pzvtRowRetrieved(PZVT_RUNWINDOW& run) {
    ++run.arrived;
    if (run.governor.rows > 0 && run.arrived >= run.governor.rowsLimit)
        EndAtLimit(run, texts::kRowLimitReached, std::to_string(run.governor.rowsLimit));
    // Rows may also come later, as a person scrolls to them: behind those that he has changed.
    if (!run.retrieving && run.steps) run.steps->rowArrived();
    if (run.retrieving && GetTickCount() - run.lastTold >= kTellsEvery) TellArrived(run, run.arrived);
}

void pzvtEndRetrieve(PZVT_RUNWINDOW& run) {
    if (run.control) zveEndRetrieve(run.control);
}

bool pzvtTimer(PZVT_RUNWINDOW& run, WPARAM timer) {
    if (timer != kTimeLimit) return false;
    KillTimer(run.window, kTimeLimit);
    if (run.control) EndAtLimit(run, texts::kTimeLimitReached, TimeText(run.governor.timeLimit));
    return true;
}

void pzvtRowsReordered(PZVT_RUNWINDOW& run) {
    if (run.steps) run.steps->rowsReordered();
}
