// How the preview follows the design, and what becomes of its rows then.
#include <utility>

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "control/typing.h"
#include "dialogs/presentation/grid_options.h"
#include "generate/save.h"
#include "painter/editing/edit.h"
#include "painter/editing/group_order.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/parts/design.h"
#include "resources/texts.h"
#include "scope/raised.h"
#include "views/preview/preview.h"
#include "views/preview/preview_request.h"
#include "win32/open_menu.h"

namespace {

bool IsInFront(const PZV_PAINTER& painter) {
    const LRESULT front = SendMessage(painter.app->mdiClient, WM_MDIGETACTIVE, 0, 0);
    return !front || reinterpret_cast<HWND>(front) == GetParent(painter.documentWindow);
}

}  // namespace

// ---- The design

void CKXWS_PreviewView::refresh() {
    KillTimer(window(), kRefresh);
    PZV_PAINTER* shown = painter();
    if (!shown || !shown->object) return;
    if (busy_) {
        if (run_.retrieving) {
            // What still comes is for a design that is gone.
            rows_.want();
            zveEndRetrieve(run_.control, "The design was changed before all rows came.");
        }
        refreshIn(kPause);
        return;
    }
    const bool isAtWork = shown->app->transaction && kxvmDbIsAtWork(*shown->app->transaction);
    // Who types goes on without a look; who asked for rows waits for them.
    const bool isTyping = !rows_.areWanted() && zveIsTyping(run_.control);
    if (run_.printing || isAtWork || isTyping || IsMenuOpen()) return refreshIn(kPause);
    // It may have to ask: not over what a person is being told, nor before the document in which he works.
    const bool isHeldBack = !IsWindowEnabled(shown->app->frameWindow) || (!IsInFront(*shown) && hasToAsk());
    if (!window()) return;
    if (isHeldBack) return refreshIn(kPause);
    // Who has kept his rows is asked again when he wants others, or changes the design again.
    if (design_.isRefused() && !rows_.areWanted() && hasToAsk()) return;
    if (!zveIsReadyForDesign(run_.control)) return refreshIn(kPause);
    const scope::Raised raised(run_.followsDesign);
    if (design_.isBehind() && !showDesign(*shown)) return;
    if (rows_.fetch()) retrieve();
    rows_.came();
    if (!window()) return;
    pzvtShowStatus(run_);
    kxsysFrameCommandDone(run_.app, run_.document);  // other commands are possible
    if (showsRows()) pzvTellNewOrder(*painter(), run_.control);
}

// What a person chose, answered or looked for was meant for the object that is gone.
void CKXWS_PreviewView::beginAnew() {
    design_.replaced();
    rows_.want(false);
    rows_.standIn(false);
    run_.find = {};
}

bool CKXWS_PreviewView::showDesign(PZV_PAINTER& shown) {
    const scope::Raised raised(busy_);
    // What a person types belongs to the design that he sees.
    if ((run_.control && !pzvtAcceptEdit(run_)) || !window()) return false;
    const preview::FollowedDesign::State state = design_.now();
    PZV_COMPILED object = pzvWrittenObject(shown);
    preview::DesignedRows designed = preview::RowsOf(*object);
    describeRun(shown);
    if (!run_.control) goOn(shown, designed);
    const preview::ShownRows before = shownBefore();
    const bool keepsRows = bringsSameRows(designed);
    if (!keepsRows && !mayRowsGo()) {
        design_.refuse(state);
        rows_.want(false);
        return false;
    }
    if (!window()) return false;
    design_.take(state);

    const std::string said = zveStatusText(run_.control);
    long row = 0;
    int column = 0;
    zveGetCurrentCell(run_.control, &row, &column);
    const preview::ShownRows whose = keepsRows ? before : rowsOf(*object, before);
    const bool lacksReports = whose.areDesigns() && zveLacksReports(object->object);
    if (!run_.control || design_.showsAnotherObject()) {
        if (!runObject(shown, std::move(object), whose)) return false;
    } else {
        const ZVE_KEPT kept = design_.showsOtherReports() ? ZVE_KEPT::ROWS : ZVE_KEPT::REPORTS;
        pzvtChangeDesign(run_, std::move(object), keepsRows ? kept : ZVE_KEPT::NOTHING, whose);
    }
    if (!window()) return false;
    design_.show();
    if (!keepsRows) {
        showOtherRows(before, row, column, !designed.areArrangedLike({}));
    } else if (!designed.areArrangedLike(designed_)) {
        run_.steps->arrange(designed_, designed);
        if (window()) pzvtShowReady(run_);
    } else if (zveStatusText(run_.control) != said) {
        pzvtShowReady(run_);
    }
    if (!window()) return false;
    if (lacksReports) zveNeedReports(run_.control);
    designed_ = std::move(designed);
    return true;
}

// In the place of another object. False: the person knows that it can't, or the view is gone.
bool CKXWS_PreviewView::runObject(const PZV_PAINTER& shown, PZV_COMPILED object,
                                  const preview::ShownRows& whose) {
    const HWND former = run_.control;
    const bool runs = pzvtSetupControl(run_, std::move(object), whose) != nullptr;
    if (!window()) return false;
    if (!runs) {
        pzvMessageFromId(shown, window(), MB_ICONHAND, texts::kCannotRun, {shown.objectName});
        return false;
    }
    handOnFocus();
    if (former) DestroyWindow(former);
    return window() != nullptr;
}

// Whoever opened the view has its focus before there is a control.
void CKXWS_PreviewView::handOnFocus() const {
    if (GetFocus() == window() || IsChild(window(), GetFocus())) ::SetFocus(run_.control);
}

void CKXWS_PreviewView::describeRun(const PZV_PAINTER& shown) {
    run_.app = shown.app;
    run_.document = shown.documentWindow;
    run_.title = shown.title;
    run_.name = pzvObjectName(shown);
    run_.flags = (shown.app->companionTool ? PZVT_REPORT : 0) |
                 (shown.style() == PZV_STYLE::RICHTEXT ? PZVT_EDITSTEXT : 0);
}

void CKXWS_PreviewView::followDesign() {
    design_.changed();
    // Whoever takes an order back goes on to what he did before.
    refreshIn(run_.steps->isOrderTakenBack() ? 0 : kPause);
}

// A person has moved or sized columns here.
void CKXWS_PreviewView::tellDesign() {
    if (design_.isBehind()) return;
    const ZVE_OBJECT* shown = zveGetControlDesign(run_.control);
    changeDesign([&] { pzvAsk(publisher(), PZVE_REPLACEOBJECT, reinterpret_cast<WPARAM>(&shown), this); });
    // There a column stands for several.
    if (pzvtStyle(run_) == PZV_STYLE::CROSSTAB) followDesign();
}

// It shows here already.
void CKXWS_PreviewView::changeDesign(const std::function<void()>& change) {
    design_.changeFromHere([&] { run_.steps->changeDesign(change); });
}

// ---- Its rows

// Those of an object that is gone mean nothing for the next one.
preview::ShownRows CKXWS_PreviewView::shownBefore() const {
    return design_.showsAnotherObject() ? preview::ShownRows() : run_.rows;
}

// Whether the design would bring the rows that show: these can stay then.
bool CKXWS_PreviewView::bringsSameRows(const preview::DesignedRows& designed) const {
    if (!run_.control || design_.showsAnotherObject() || rows_.mayGo() || !designed.comeLike(designed_))
        return false;
    const bool areSameKept = designed.table.savedRows == designed_.table.savedRows;
    if (run_.rows.areDesigns()) return areSameKept && designed.areArrangedLike(designed_);
    // Where nobody has retrieved any, those that the design keeps by now are to show.
    return areSameKept || (run_.rows.areRetrieved() && !rows_.doStandIn());
}

preview::ShownRows CKXWS_PreviewView::rowsOf(const ZVE_OBJECT& design,
                                             const preview::ShownRows& before) const {
    if (rows_.areShared()) return preview::ShownRows::shared();
    // All of them may be deleted, and new ones come.
    const bool areKept =
        !design.object.savedRows.empty() || (before.areDesigns() && !pzvtHasDataSource(design));
    return areKept ? preview::ShownRows::designs() : preview::ShownRows();
}

// As the design says, and the person reads what of it can't be done.
void CKXWS_PreviewView::arrangeRows() {
    zveSendMessage(run_.control, ZVEM_FILTER, 0, 0);
    if (window()) pzvtShowReady(run_);
}

// Those that came with the design, or else the database's are still to come.
void CKXWS_PreviewView::showOtherRows(const preview::ShownRows& before, long row, int column, bool arranges) {
    pzvtRowsReordered(run_);
    // They have the order in which they are kept, and there are more than a filter shows.
    if (run_.rows.areDesigns() && arranges) arrangeRows();
    if (run_.rows.areDesigns() && !before.areDesigns())
        zveSendMessage(run_.control, ZVEM_GO_TO_ROW, 0, 1);  // the first one as they are ordered now
    else if (run_.rows.areDesigns() && !run_.steps->leadOn({row, column}))
        zveSetCurrentCell(run_.control, row, column);
    if (retrievesByItself(before)) rows_.want();
    rows_.standIn(!run_.rows.areDesigns() && (before.areDesigns() || rows_.doStandIn()));
}

// Once somebody has retrieved rows, each design shows some. Otherwise the person says when.
bool CKXWS_PreviewView::retrievesByItself(const preview::ShownRows& before) const {
    return (before.areRetrieved() && !rows_.doStandIn()) ||
           (!run_.rows.areDesigns() && pzvReadGridOptions(run_.app).retrievesOnPreview);
}

void CKXWS_PreviewView::retrieve() {
    if (!pzvtHasDataSource(run_) || !mayRowsGo()) return;
    scope::raisedDuring(busy_, [&] { pzvtRetrieve(run_); });
    run_.takesAnswers = true;
    // Who gives it up still has those of the last time, unless they would pass for another database's.
    const bool hasKept = !designed_.table.savedRows.empty() && pzvtCameToNothing(run_);
    if (window() && (hasKept || run_.rows.areOfOtherThan(run_.app->transaction))) showKeptRows();
    if (window()) disconnectWithPainter();
}

// Those that the design keeps, which may be none.
void CKXWS_PreviewView::showKeptRows() {
    PZV_PAINTER* shown = painter();
    if (!shown || !shown->object) return;
    rows_.letGo();
    showDesign(*shown);
    rows_.want(false);
}

// Its other views use the connection, too.
void CKXWS_PreviewView::disconnectWithPainter() {
    if (PZV_PAINTER* shown = painter()) shown->connected.takeOver(run_.connected);
}

// What changes here is no news for the control that shows it.
void CKXWS_PreviewView::storeRows(unsigned stepTextId) {
    const auto self = shared_from_this();
    std::string rows = zveAllSavedRows(run_.control);
    PZV_PAINTER* shown = window() ? painter() : nullptr;
    if (!shown || !shown->object || rows == designed_.table.savedRows) return;
    if (rows == "!") {
        // The person cancelled it: those that are stored show again.
        rows_.letGo();
        return followDesign();
    }
    const std::vector<long> places = zveKeepRows(run_.control, ZVE_ROWS::ALL);
    changeDesign([&] { pzvEditRows(*shown, stepTextId, rows, places); });
    designed_.table.savedRows = std::move(rows);
}

// Other rows take the place of those that show; whoever lets them share asked about these.
void CKXWS_PreviewView::setSharing(bool shares) {
    if (!rows_.share(shares)) return;
    rows_.letGo();
    design_.changed();
    refreshIn(0);
}

// ---- What becomes of them when others come, or the view closes

bool CKXWS_PreviewView::hasToAsk() {
    if (!run_.control || rows_.mayGo()) return false;
    return zveHasTypedText(run_.control) || pzvtHasUnsavedRows(run_);
}

// A person may have answered already.
bool CKXWS_PreviewView::mayRowsGo() {
    if (!run_.control || rows_.mayGo()) return true;
    return scope::raisedDuring(busy_, [&] { return pzvtQuerySaveChanges(run_); });
}

// Before others take the place of the rows. False: the person keeps them.
bool CKXWS_PreviewView::settleRows() {
    rows_.letGo(pzvtMayClose(run_) && window());
    if (rows_.mayGo()) refreshIn(0);
    return rows_.mayGo();
}

HRESULT CKXWS_PreviewView::QueryClose() {
    if (run_.control && (!pzvtMayClose(run_) || !fetchForReport())) return E_FAIL;
    leaveRows();
    if (rows_.areShared()) pzvAsk(publisher(), PZVE_ROWS35035, 0, this);
    return S_OK;
}

// Before the view closes. False: the person stops it, or designs other rows meanwhile.
bool CKXWS_PreviewView::fetchForReport() {
    const PZV_PAINTER* shown = run_.control ? painter() : nullptr;
    if (!shown || !mayStay() || !zveHasWaitingRows(run_.control) || !pzvHasOtherRows(*shown)) return true;
    scope::raisedDuring(busy_, [&] { pzvtFetchWaiting(run_); });
    return run_.control && !rows_.areWanted() && !zveHasWaitingRows(run_.control) &&
           !zveLacksRows(run_.control);
}

// A report's design takes them itself, with those that still wait.
void CKXWS_PreviewView::keepInReport() {
    PZV_PAINTER* shown = run_.control ? painter() : nullptr;
    if (shown && mayStay()) pzvKeepOtherRows(*shown);
}

// Whoever closes a report waits for no rows before he is asked: the save fetches those that still wait.
void CKXWS_PreviewView::tellOtherRows() {
    if (!run_.control || zveIsAsRetrieved(run_.control)) return keepInReport();
    PZV_PAINTER* shown = painter();
    if (!shown || !mayStay() || !pzvHasOtherRows(*shown)) return;
    changeDesign([&] {
        shown->modified = true;
        pzvDesignChanged(*shown);
    });
}

// To the next preview, unless it would show something else than this one after a retrieval.
void CKXWS_PreviewView::leaveRows() {
    keepInReport();
    PZV_PAINTER* shown = run_.control ? painter() : nullptr;
    if (!shown || !mayStay() || !zveIsAsRetrieved(run_.control)) return;
    const PZV_STYLE style = pzvtStyle(run_);
    if (style == PZV_STYLE::CROSSTAB || !pzvReadGridOptions(run_.app).retainsRows) return;
    const auto left =
        std::make_shared<PZV_PREVIEWREQUEST>(std::exchange(run_.control, nullptr), shown->surface);
    left->style = style;
    left->designed = designed_;
    left->rows = run_.rows;
    shown->previewRequest = left;
}

// Where the design has no rows of its own to show.
void CKXWS_PreviewView::goOn(PZV_PAINTER& shown, const preview::DesignedRows& designed) {
    const std::shared_ptr<PZV_PREVIEWREQUEST> left = std::exchange(shown.previewRequest, nullptr);
    const bool holds = left && left->style == shown.style() && designed.comeLike(left->designed) &&
                       !left->rows.areOfOtherThan(run_.app->transaction);
    if (!holds || rows_.areShared() || !designed.table.savedRows.empty() ||
        !SetParent(left->control, window()))
        return;
    run_.control = left->control;
    run_.rows = left->rows;
    designed_ = left->designed;
    RECT area;
    GetClientRect(window(), &area);
    pzvtResize(run_, area.right, area.bottom);
    SetWindowText(run_.control, run_.name);
    zveSetTransObject(run_.control, run_.app->transaction);
    handOnFocus();
}
