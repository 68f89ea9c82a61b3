#include "views/grid_view.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "control/typing.h"
#include "dialogs/presentation/zoom.h"
#include "host/commands.h"
#include "painter/commands/text_commands.h"
#include "painter/object/titles.h"
#include "resources/resources.h"
#include "views/turn_pages.h"
#include "win32/owned.h"

CKXWS_GridView::CKXWS_GridView(std::shared_ptr<KXServiceRegistry> services,
                               std::shared_ptr<IVS_ViewSite> itsSite, const char* viewCode, unsigned nameId)
    : CKXWS_View(std::move(services), std::move(itsSite), viewCode), nameId_(nameId) {}

std::string CKXWS_GridView::GetTitle() const {
    return painter_ ? pzvViewTitle(*painter_, nameId_) : LoadString(zvResources(), nameId_);
}

void CKXWS_GridView::onCreate() {
    CKXWS_View::onCreate();
    followObject();
}

void CKXWS_GridView::followObject() {
    painter_ = reinterpret_cast<PZV_PAINTER*>(pzvAsk(publisher(), PZVE_GETEDITCONTEXT));
    site().SetTitle(GetTitle());
    follow();
    if (painter_ && grid_) fitGrid();  // it may have been sized while there was no design
}

void CKXWS_GridView::follow() {
    if (painter_ && painter_->object) followDesign();
}

void CKXWS_GridView::showObject(PZV_COMPILED object) {
    RECT area;
    GetClientRect(window(), &area);
    const HWND made = zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_HSCROLL, 0, 0,
                                      area.right, area.bottom, window(), 0, zvResources(), object.get());
    if (!made) return;
    object.release();
    const HWND former = std::exchange(grid_, made);
    if (former && (GetFocus() == former || IsChild(former, GetFocus()))) ::SetFocus(made);
    if (former) DestroyWindow(former);
    fitGrid();
}

bool CKXWS_GridView::acceptEdit() {
    return !grid_ || zveSendMessage(grid_, ZVEM_ACCEPT_EDIT, 0, 0) >= 0;
}

// ---- Commands

bool CKXWS_GridView::canRun(unsigned command) const {
    constexpr unsigned kAlways[] = {IDM_FIND,       IDM_FIND_NEXT, IDM_FIND_PREVIOUS, IDM_ZOOM_20012,
                                    IDM_FIRST_PAGE, IDM_NEXT_PAGE, IDM_PRIOR_PAGE,    IDM_LAST_PAGE};
    if (const PZV_TEXTCOMMAND* edit = pzvFindTextCommand(command)) return edit->toLine && editor();
    return grid_ && std::ranges::find(kAlways, command) != std::end(kAlways);
}

void CKXWS_GridView::run(unsigned command) {
    if (pzvEditLine(editor(), command)) return;
    if (command == IDM_ZOOM_20012)
        zoom();
    else if (pzvTurnPages(grid_, command))
        ::SetFocus(grid_);
    else
        zvFindIt(window(), grid_, find_, static_cast<PZVT_FIND>(command - IDM_FIND + 1));
}

void CKXWS_GridView::zoom() {
    constexpr unsigned kHelp = 165;
    const int shown = std::atoi(zveDescribe(grid_, "zevoform.zoom").c_str());
    if (const std::optional<int> percent = pzvAskZoom(window(), shown > 0 ? shown : 100, kHelp))
        zveModify(grid_, "zevoform.zoom=" + std::to_string(*percent));
}

void CKXWS_GridView::ShowContextMenu() {
    const win32::Owned menu(LoadMenu(zvResources(), contextMenu()));
    const HMENU popup = GetSubMenu(menu, 0);
    for (int i = 0; i < GetMenuItemCount(popup); ++i) {
        const unsigned command = GetMenuItemID(popup, i);
        if (!command) continue;
        EnableMenuItem(popup, command, canRun(command) ? MF_ENABLED : MF_GRAYED);
        CheckMenuItem(popup, command, isChecked(command) ? MF_CHECKED : MF_UNCHECKED);
    }
    POINT point;
    GetCursorPos(&point);
    TrackPopupMenu(popup, TPM_RIGHTBUTTON, point.x, point.y, window());
}

// The painter knows the others by asking for each: see PZVE_ROWS35032.
void CKXWS_GridView::publishMenuState() {
    constexpr unsigned kOfAllViews[] = {IDM_CUT,        IDM_COPY,      IDM_PASTE,     IDM_DELETE,
                                        IDM_SELECT_ALL, IDM_FIND,      IDM_FIND_NEXT, IDM_FIND_PREVIOUS,
                                        IDM_REPLACE,    IDM_ZOOM_20012};
    PZV_MENUSTATE state;
    for (const unsigned command : kOfAllViews)
        state.push_back({command, canRun(command) ? PZVMS_ENABLED : PZVMS_GRAYED});
    pzvAsk(publisher(), PZVOC_MENUSTATE, reinterpret_cast<WPARAM>(&state), this);
}

// ---- What it hears

void CKXWS_GridView::gridNotified(unsigned notification) {
    switch (notification) {
        case ZVEN_FOCUS_LOST:
            // A dialog only covers the cell; its text waits.
            if (painter_ && !IsWindowEnabled(painter_->app->frameWindow)) break;
            [[fallthrough]];
        case ZVEN_OWN_DIALOG:
        case ZVEN_EDIT_TYPED:
            if (typed_.isLeft(notification)) acceptEdit();
            break;
        case ZVEN_CLICK:
        case ZVEN_FOCUS_WANTED:
            activate();
            break;
        case ZVEN_RIGHT_BUTTON:
            activate();
            if (pzvGoToClickedRow(grid_)) ShowContextMenu();
            break;
        default:
            break;
    }
}

LRESULT CKXWS_GridView::onCommand(const PZV_COMMANDRECORD& command) {
    if (!painter_ || !painter_->object) return 0;
    if (command.control) {
        if (command.control == grid_) gridNotified(command.notification);
    } else if (canRun(command.command)) {
        run(command.command);
    }
    return 0;
}

LRESULT CKXWS_GridView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SIZE:
            if (!grid_) break;
            MoveWindow(grid_, 0, 0, LOWORD(static_cast<WPARAM>(lParam)), HIWORD(static_cast<WPARAM>(lParam)),
                       true);
            if (painter_) fitGrid();
            break;
        case WM_SETFOCUS:
            activate();
            if (grid_) ::SetFocus(grid_);
            return 0;
        default:
            break;
    }
    return CKXWS_View::windowProc(message, wParam, lParam);
}

HRESULT CKXWS_GridView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    switch (event) {
        case PZVE_COMMAND:
            if (isActive()) onCommand({reinterpret_cast<const PZV_COMMANDRECORD*>(wParam)->command});
            break;
        case PZVE_ROWS35032:
            if (isActive() && painter_ && canRun(static_cast<unsigned>(wParam)))
                *reinterpret_cast<PZV_ANSWER*>(lParam) = 1;
            break;
        case PZVE_OBJECTLOADED:
        case PZVE_OBJECTEVENT:
            followObject();
            break;
        case PZVE_OBJECTGONE:
            painter_ = nullptr;
            break;
        case PZVE_MODIFIED:
        case PZVE_PROPERTYCHANGE:
        case PZVE_STYLECHANGE:
            follow();
            break;
        case PZVOC_INITMENU:
            if (isActive()) publishMenuState();
            break;
        case PZVE_DISCONNECTING:
        case PZVE_HOST35009:
            zveSendMessage(grid_, ZVEM_TRANSACTION_GONE, 0, 0);
            break;
        case PZVE_HOST34012:
            zveSendMessage(grid_, ZVEM_CLOSE_POPUPS, 0, 0);
            break;
        case PZVOC_FINISHEDITS:
            if (!acceptEdit() && lParam) *reinterpret_cast<PZV_ANSWER*>(lParam) = 1;
            break;
        case PZVE_GETSTEPS:
            if (isActive() && zveHasTypedText(grid_))
                *reinterpret_cast<std::string*>(wParam) = LoadString(zvResources(), typedStepText());
            break;
        default:
            break;
    }
    return CKXWS_View::Notify(event, wParam, lParam);
}
