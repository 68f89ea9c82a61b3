#include "views/preview/preview.h"

#include <algorithm>
#include <utility>

#include "control/all_rows.h"
#include "control/kept_reports.h"
#include "control/typing.h"
#include "dialogs/presentation/grid_options.h"
#include "generate/save.h"
#include "host/commands.h"
#include "painter/editing/edit.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/parts/design.h"
#include "painter/views/design_view.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "scope/raised.h"
#include "views/preview/awaited_rows.h"
#include "views/preview/commands.h"
#include "views/preview/followed_design.h"
#include "views/preview/preview_request.h"
#include "views/turn_pages.h"
#include "win32/open_menu.h"

namespace {

constexpr std::uintptr_t kRefresh = 1;
// What a person changes in one go is shown once.
constexpr UINT kPause = 200;

bool IsInFront(const PZV_PAINTER& painter) {
    const LRESULT front = SendMessage(painter.app->mdiClient, WM_MDIGETACTIVE, 0, 0);
    return !front || reinterpret_cast<HWND>(front) == GetParent(painter.documentWindow);
}

// The design has a dialog of its own for the crosstab, and a history.
bool IsDesigns(unsigned command) {
    constexpr unsigned kDesigns[] = {IDM_UNDO, IDM_CROSSTAB_20009};
    return std::ranges::find(kDesigns, command) != std::end(kDesigns);
}

// All its work begins with a tick of its timer, so that neither a command nor a change of the design waits
// for the database. While it retrieves or asks, messages come through: any of them may close it.
class CKXWS_PreviewView final : public CKXWS_View {
  public:
    CKXWS_PreviewView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site)
        : CKXWS_View(std::move(registry), std::move(site), PZVIEW_PREVIEW) {}

    HRESULT QueryClose() override;
    std::string GetTitle() const override {
        const PZV_PAINTER* shown = painter();
        return shown ? pzvViewTitle(*shown, texts::kPreviewView) : std::string();
    }
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void onCreate() override;
    void onDestroy() override;
    LRESULT onCommand(const PZV_COMMANDRECORD& command) override;

  private:
    void answerHost(unsigned event, PZV_ANSWER* answer);
    PZV_PAINTER* painter() const {
        return reinterpret_cast<PZV_PAINTER*>(pzvAsk(publisher(), PZVE_GETEDITCONTEXT));
    }
    void refreshIn(UINT milliseconds) { SetTimer(window(), kRefresh, milliseconds, nullptr); }
    void refresh();
    void beginAnew();
    bool showDesign(PZV_PAINTER& painter);
    void describeRun(const PZV_PAINTER& shown);
    bool runObject(const PZV_PAINTER& shown, PZV_COMPILED object, const preview::ShownRows& whose);
    preview::ShownRows shownBefore() const;
    bool bringsSameRows(const preview::DesignedRows& designed) const;
    preview::ShownRows rowsOf(const ZVE_OBJECT& design, const preview::ShownRows& before) const;
    void arrangeRows();
    void showOtherRows(const preview::ShownRows& before, long row, int column, bool arranges);
    bool fetchForReport();
    void keepInReport();
    void tellOtherRows();
    void leaveRows();
    void goOn(PZV_PAINTER& shown, const preview::DesignedRows& designed);
    void storeRows(unsigned stepTextId);
    bool mayRowsGo();
    bool hasToAsk();
    bool retrievesByItself(const preview::ShownRows& before) const;
    void retrieve();
    void showKeptRows();
    void tellDesign();
    void changeDesign(const std::function<void()>& change);
    void followDesign();
    void disconnectWithPainter();

    void runCommand(unsigned command);
    bool canRun(const PZVT_COMMAND& command) const;
    bool runsAsActive(unsigned id) const;
    bool settleRows();
    bool takesTemplates();
    void showCommandStates();
    void showContextMenu();
    void setSharing(bool shares);
    bool mayStay() const {
        return !run_.retrieving && shownBefore().areRetrieved() && pzvtHasRows(run_) && !rows_.mayGo() &&
               !pzvtHasUnsavedRows(run_);
    }
    IKX_History* ownSteps();
    bool showsRows() const { return !run_.retrieving && (run_.rows.haveCome() || !pzvtHasDataSource(run_)); }

    PZVT_RUNWINDOW run_;
    preview::DesignedRows designed_;  // which the control shows
    preview::FollowedDesign design_;
    preview::AwaitedRows rows_;
    bool busy_ = false;  // shows a design or retrieves, or asks what it needs for it
};

void CKXWS_PreviewView::onCreate() {
    CKXWS_View::onCreate();
    run_.window = window();
    run_.showPlace = [this](const std::string& place, const std::string& across) {
        site().SetSubtitle(across.empty() ? place : place + ", " + across);
    };
    run_.steps.emplace(PZV_ROWVIEW{registry(), this, window()});
    run_.takesAnswers = true;
    run_.storeRows = [this](unsigned stepTextId) { storeRows(stepTextId); };
    refreshIn(0);
}

void CKXWS_PreviewView::onDestroy() {
    if (run_.app) {
        disconnectWithPainter();
        pzvtDestroy(run_);
    }
    CKXWS_View::onDestroy();
}

// ---- The design, and its rows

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
    if (design_.isBehind() && !showDesign(*shown)) return;
    if (rows_.fetch()) retrieve();
    rows_.came();
    if (!window()) return;
    pzvtShowStatus(run_);
    kxsysFrameCommandDone(run_.app, run_.document);  // other commands are possible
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

    long row = 0;
    int column = 0;
    zveGetCurrentCell(run_.control, &row, &column);
    const preview::ShownRows whose = keepsRows ? before : rowsOf(*object, before);
    const bool lacksReports = whose.areDesigns() && zveLacksReports(object->object);
    if (!run_.control || design_.showsAnotherObject()) {
        if (!runObject(shown, std::move(object), whose)) return false;
    } else {
        const ZVE_KEPT kept = design_.showsOtherReports() ? ZVE_KEPT::ROWS : ZVE_KEPT::REPORTS;
        pzvtTakeDesign(run_, std::move(object), keepsRows ? kept : ZVE_KEPT::NOTHING, whose);
    }
    if (!window()) return false;
    design_.show();
    if (!keepsRows)
        showOtherRows(before, row, column, !designed.areArrangedLike({}));
    else if (!designed.areArrangedLike(designed_))
        arrangeRows();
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
    // Whoever opened the view has its focus before there is a control.
    if (GetFocus() == window() || IsChild(window(), GetFocus())) ::SetFocus(run_.control);
    if (former) DestroyWindow(former);
    return window() != nullptr;
}

void CKXWS_PreviewView::describeRun(const PZV_PAINTER& shown) {
    run_.app = shown.app;
    run_.document = shown.documentWindow;
    run_.title = shown.title;
    run_.name = pzvObjectName(shown);
    run_.flags = (shown.app->companionTool ? PZVT_REPORT : 0) |
                 (shown.style() == PZV_STYLE::RICHTEXT ? PZVT_EDITSTEXT : 0);
}

// Those of an object that is gone mean nothing for the next one.
preview::ShownRows CKXWS_PreviewView::shownBefore() const {
    return design_.showsAnotherObject() ? preview::ShownRows() : run_.rows;
}

// As those that show, which can stay then.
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
    pzvtRowsReordered(run_);
}

// Those that came with the design, or else the database's are still to come.
void CKXWS_PreviewView::showOtherRows(const preview::ShownRows& before, long row, int column, bool arranges) {
    pzvtRowsReordered(run_);
    // They have the order in which they are kept, and there are more than a filter shows.
    if (run_.rows.areDesigns() && arranges) arrangeRows();
    if (run_.rows.areDesigns() && before.areDesigns())
        zveSetCurrentCell(run_.control, row, column);
    else if (run_.rows.areDesigns())
        zveSendMessage(run_.control, ZVEM_GO_TO_ROW, 0, 1);  // the first one as they are ordered now
    if (retrievesByItself(before)) rows_.want();
    rows_.standIn(!run_.rows.areDesigns() && (before.areDesigns() || rows_.doStandIn()));
}

// Once somebody has retrieved rows, each design shows some. Otherwise the person says when.
bool CKXWS_PreviewView::retrievesByItself(const preview::ShownRows& before) const {
    return (before.areRetrieved() && !rows_.doStandIn()) ||
           (!run_.rows.areDesigns() && pzvReadGridOptions(run_.app).retrievesOnPreview);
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
    changeDesign(
        [&] { pzvEditDesign(*shown, stepTextId, [&](zve::Object& object) { object.savedRows = rows; }); });
    designed_.table.savedRows = std::move(rows);
}

bool CKXWS_PreviewView::hasToAsk() {
    if (!run_.control || rows_.mayGo()) return false;
    return zveHasTypedText(run_.control) || pzvtHasUnsavedRows(run_);
}

// A person may have answered already.
bool CKXWS_PreviewView::mayRowsGo() {
    if (!run_.control || rows_.mayGo()) return true;
    return scope::raisedDuring(busy_, [&] { return pzvtQuerySaveChanges(run_); });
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

// By the design; otherwise none.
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

void CKXWS_PreviewView::followDesign() {
    design_.changed();
    refreshIn(kPause);
}

// Other rows take the place of those that show; whoever lets them share asked about these.
void CKXWS_PreviewView::setSharing(bool shares) {
    if (!rows_.share(shares)) return;
    rows_.letGo();
    design_.changed();
    refreshIn(0);
}

IKX_History* CKXWS_PreviewView::ownSteps() {
    run_.steps->follow(pzvtStyle(run_) == PZV_STYLE::RICHTEXT && !pzvtIsPrintPreview(run_));
    return &*run_.steps;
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
    return run_.control && !rows_.areWanted() && !zveHasWaitingRows(run_.control);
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
}

// ---- Commands

bool CKXWS_PreviewView::canRun(const PZVT_COMMAND& command) const {
    return (isActive() || !command.isActiveViews) && pzvtIsEnabled(run_, command);
}

bool CKXWS_PreviewView::runsAsActive(unsigned id) const {
    const PZVT_COMMAND* command = pzvtFindCommand(id);
    // While it can't print, nothing else is printed in its place.
    return isActive() && command && command->isActiveViews &&
           (id == IDM_PRINT_DEFINITION || pzvtIsEnabled(run_, *command));
}

void CKXWS_PreviewView::runCommand(unsigned id) {
    const PZVT_COMMAND* command = IsDesigns(id) ? nullptr : pzvtFindCommand(id);
    if (!command || !canRun(*command) || pzvAsk(publisher(), PZVE_ROWS35032, id, this)) return;
    if ((id == IDM_RETRIEVE || id == IDM_CANCEL_RETRIEVE) && !run_.retrieving) {
        run_.takesAnswers = false;
        rows_.standIn(false);
        rows_.want();
        refreshIn(0);
        return;
    }
    if (id == IDM_SAVE_ROWS_AS && !takesTemplates()) return;
    command->run(run_, id);
    if (!window()) return;
    // Who turns to the pages prints and turns them next.
    if (id == IDM_PRINT_PREVIEW) ::SetFocus(window());
    pzvtShowStatus(run_);
    // The design may have waited for rows that are saved now.
    if (design_.isBehind() && !pzvtHasUnsavedRows(run_)) refreshIn(kPause);
}

// Before others take the place of the rows. False: the person keeps them.
bool CKXWS_PreviewView::settleRows() {
    rows_.letGo(pzvtMayClose(run_) && window());
    if (rows_.mayGo()) refreshIn(0);
    return rows_.mayGo();
}

// Rows are written by the object's templates. False: one is still being changed.
bool CKXWS_PreviewView::takesTemplates() {
    if (pzvAsk(publisher(), PZVE_QUERYSAVE, 0, this)) return false;
    if (design_.isBehind()) refresh();
    return window() && run_.control;
}

void CKXWS_PreviewView::showCommandStates() {
    PZV_MENUSTATE state;
    for (const PZVT_COMMAND& command : pzvtCommands()) {
        if (IsDesigns(command.id) || (command.isActiveViews && !isActive())) continue;
        if (pzvAsk(publisher(), PZVE_ROWS35032, command.id, this)) continue;
        unsigned flags = canRun(command) ? PZVMS_ENABLED : PZVMS_GRAYED;
        if (command.checked) flags |= command.checked(run_) ? PZVMS_CHECK : PZVMS_UNCHECK;
        state.push_back({command.id, flags});
    }
    if (isActive()) state.push_back({texts::kPrintReport, PZVMS_ENABLED});
    pzvAsk(publisher(), PZVOC_MENUSTATE, reinterpret_cast<WPARAM>(&state), this);
}

void CKXWS_PreviewView::showContextMenu() {
    const HMENU menu =
        LoadMenu(zvResources(), run_.flags & PZVT_REPORT ? menus::kReadOnlyPreview : menus::kPreview);
    for (const PZVT_COMMAND& command : pzvtCommands())
        EnableMenuItem(menu, command.id, canRun(command) ? MF_ENABLED : MF_GRAYED);
    POINT point;
    GetCursorPos(&point);
    TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON, point.x, point.y, window());
    DestroyMenu(menu);
}

// What the control reports, or a person chose from the view's own menu.
LRESULT CKXWS_PreviewView::onCommand(const PZV_COMMANDRECORD& command) {
    if (!command.control) {
        runCommand(command.command);
        return 0;
    }
    if (!run_.control || command.control != run_.control) return 0;
    const auto answer = pzvtNotified(run_, command);
    // A cell that had to be mended first kept the design waiting.
    const bool leavesCell =
        command.notification == ZVEN_ITEM_CHANGED || command.notification == ZVEN_ROW_CHANGED;
    if (design_.isBehind() && leavesCell && window()) refreshIn(kPause);
    if (answer) return *answer;
    switch (command.notification) {
        case ZVEN_CLICK:
        case ZVEN_FOCUS_WANTED:
            activate();
            break;
        case ZVEN_RIGHT_BUTTON:
            activate();
            if (pzvGoToClickedRow(run_.control)) showContextMenu();
            break;
        case ZVEN_OBJECT_CHANGED:
            tellDesign();
            break;
        case ZVEN_TAB_OUT:
        case ZVEN_PAST_END:
            return isActive() && pzvtAppendRow(run_);
        default:
            break;
    }
    return 0;
}

LRESULT CKXWS_PreviewView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_TIMER:
            if (!pzvtTimer(run_, wParam)) refresh();
            return 0;
        case WM_SIZE:
            pzvtResize(run_, LOWORD(static_cast<WPARAM>(lParam)), HIWORD(static_cast<WPARAM>(lParam)));
            break;
        case WM_SETFOCUS:
            activate();
            if (run_.control) ::SetFocus(run_.control);
            return 0;
        default:
            break;
    }
    return CKXWS_View::windowProc(message, wParam, lParam);
}

void CKXWS_PreviewView::answerHost(unsigned event, PZV_ANSWER* answer) {
    switch (event) {
        case PZVE_HOST34019:
            if (run_.control) *answer = reinterpret_cast<PZV_ANSWER>(zveGetControlDesign(run_.control));
            break;
        case PZVE_PREVIEW35026:
            *answer = reinterpret_cast<PZV_ANSWER>(static_cast<IKX_Subscriber*>(this));
            break;
        case PZVE_PREVIEW35031:
            site().Present();
            *answer = 1;
            break;
        case PZVE_RETRIEVE:
            runCommand(IDM_RETRIEVE);
            *answer = 1;
            break;
        default:
            break;
    }
}

HRESULT CKXWS_PreviewView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    auto* answer = reinterpret_cast<PZV_ANSWER*>(lParam);
    switch (event) {
        case PZVE_COMMAND:
        case PZVOC_COMMAND33:
            runCommand(reinterpret_cast<const PZV_COMMANDRECORD*>(wParam)->command);
            break;
        case PZVE_STYLECHANGE:
            beginAnew();
            [[fallthrough]];
        case PZVE_PROPERTYCHANGE:
            design_.reportsChanged();
            [[fallthrough]];
        case PZVE_MODIFIED:
            if (design_.isChangedFromHere()) break;
            followDesign();
            break;
        case PZVE_EDITED:
            if (isWorkedIn()) run_.steps->designChanged();
            break;
        case PZVE_OBJECTEVENT:
            site().SetTitle(reinterpret_cast<const PZV_OBJECTNAMED*>(wParam)->title);
            run_.name = pzvObjectName(*reinterpret_cast<const PZV_OBJECTNAMED*>(wParam)->painter);
            if (run_.control) SetWindowText(run_.control, run_.name);
            break;
        case PZVE_PREVIEW:
            if (!design_.isBehind() && showsRows()) *answer = reinterpret_cast<PZV_ANSWER>(run_.control);
            break;
        case PZVE_QUERYKEPTROWS:
            if (design_.isBehind()) refresh();
            if (run_.rows.areDesigns()) *answer = 1;
            break;
        case PZVE_QUERYSAVE:
            tellOtherRows();
            break;
        case PZVE_GETSTEPS:
            if (isActive()) *answer = reinterpret_cast<PZV_ANSWER>(ownSteps());
            break;
        case PZVE_ROWS35032:
            if (runsAsActive(static_cast<unsigned>(wParam))) *answer = 1;
            break;
        case PZVE_ROWS35030:
            pzvtShowStatus(run_);
            break;
        case PZVE_QUERYCLOSE:
            if (!*answer && run_.control && !pzvtMayClose(run_)) *answer = 1;
            break;
        case PZVE_QUERYROWSGO:
            if (*answer || !run_.control) break;
            // Once the database is there again from which they came, they can be saved.
            if (wParam && pzvtHasUnsavedRowsOf(run_, *reinterpret_cast<const KX_DBLOGIN*>(wParam))) break;
            if (!settleRows()) *answer = 1;
            break;
        case PZVE_DISCONNECTING:
        case PZVE_HOST35009:
            pzvtDisconnecting(run_);
            break;
        case PZVE_CONNECTED:
            if (!run_.control) break;
            if (!run_.rows.areDesigns() && retrievesByItself(shownBefore()) &&
                !pzvtHasUnsavedRowsOf(run_, run_.app->transaction->login))
                rows_.want();
            refreshIn(0);
            break;
        case PZVE_HOST34012:
            zveSendMessage(run_.control, ZVEM_CLOSE_POPUPS, 0, 0);
            break;
        case PZVE_QUERYMOVE:  // each step would begin the retrieval anew
        case PZVE_RETRIEVING:
            if (run_.retrieving) *answer = 1;
            break;
        case PZVE_QUERYRETRIEVE:
            if (pzvtHasDataSource(run_)) *answer = 1;
            break;
        case PZVE_ROWS35035:
        case PZVE_ROWS35036:
            setSharing(event == PZVE_ROWS35036);
            break;
        case PZVE_PREVIEW35024:
            if (isActive()) showCommandStates();
            break;
        case PZVOC_BEFOREREBUILD:
            if ((!answer || !*answer) && run_.control && !settleRows() && answer) *answer = 1;
            break;
        case PZVOC_INITMENU:
            showCommandStates();
            break;
        case PZVOC_FINISHEDITS:
            if (zveSendMessage(run_.control, ZVEM_ACCEPT_EDIT, 0, 0) < 0 && answer) *answer = 1;
            break;
        default:
            if (isCurrent()) answerHost(event, answer);
            break;
    }
    return CKXWS_View::Notify(event, wParam, lParam);
}

}  // namespace

std::shared_ptr<IVS_ViewWindow> KXWS_CreatePreviewView(std::shared_ptr<KXServiceRegistry> registry,
                                                       std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    const auto opening = registry->QueryService<PZV_OPENING>();
    if (!opening->isDone && !opening->previews) return nullptr;
    auto view = std::make_shared<CKXWS_PreviewView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}
