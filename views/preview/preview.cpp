#include "views/preview/preview.h"

#include <algorithm>
#include <utility>

#include "control/typing.h"
#include "host/commands.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/views/design_view.h"
#include "resources/menus.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "views/turn_pages.h"
#include "win32/owned.h"

namespace {

// The design has a dialog of its own for the crosstab, and a history.
bool IsDesigns(unsigned command) {
    constexpr unsigned kDesigns[] = {IDM_UNDO, IDM_CROSSTAB_20009};
    return std::ranges::find(kDesigns, command) != std::end(kDesigns);
}

}  // namespace

std::string CKXWS_PreviewView::GetTitle() const {
    const PZV_PAINTER* shown = painter();
    return shown ? pzvViewTitle(*shown, texts::kPreviewView) : std::string();
}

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
        run_.takesAnswers = run_.hasOtherDatabase = false;
        pzvtShowReady(run_);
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
    const win32::Owned menu(
        LoadMenu(zvResources(), run_.flags & PZVT_REPORT ? menus::kReadOnlyPreview : menus::kPreview));
    for (const PZVT_COMMAND& command : pzvtCommands())
        EnableMenuItem(menu, command.id, canRun(command) ? MF_ENABLED : MF_GRAYED);
    POINT point;
    GetCursorPos(&point);
    TrackPopupMenu(GetSubMenu(menu, 0), TPM_RIGHTBUTTON, point.x, point.y, window());
}

IKX_History* CKXWS_PreviewView::ownSteps() {
    if (!run_.saving && !run_.importing)
        run_.steps->follow(pzvtStyle(run_) == PZV_STYLE::RICHTEXT && !pzvtIsPrintPreview(run_));
    return &*run_.steps;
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
            return isActive() && pzvtInsertNextRow(run_);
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
        case PZVE_ARRANGEROWS:
            if (design_.isBehind() || !showsRows() || !pzvtAcceptEdit(run_)) break;
            arrangeRows();
            pzvtRowsReordered(run_);
            break;
        case PZVE_QUERYKEPTROWS:
            if (design_.isBehind()) refresh();
            if (run_.rows.areDesigns()) *answer = 1;
            break;
        case PZVE_QUERYSAVE:
            tellOtherRows();
            break;
        case PZVE_GETSTEPS:
            if (!isActive()) break;
            *answer = reinterpret_cast<PZV_ANSWER>(ownSteps());
            if (zveHasTypedText(run_.control))
                *reinterpret_cast<std::string*>(wParam) = LoadString(zvResources(), texts::kPreviewEditStep);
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
                !pzvtHasUnsavedRowsOf(run_, run_.app->transaction->login)) {
                rows_.want();
                run_.hasOtherDatabase = true;
            }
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

std::shared_ptr<IVS_ViewWindow> KXWS_CreatePreviewView(std::shared_ptr<KXServiceRegistry> registry,
                                                       std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    const auto opening = registry->QueryService<PZV_OPENING>();
    if (!opening->isDone && !opening->previews) return nullptr;
    auto view = std::make_shared<CKXWS_PreviewView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}
