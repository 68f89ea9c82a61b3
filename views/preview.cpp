#include "views/preview.h"

#include <utility>

#include "control/control.h"
#include "dialogs/datasource/retrieval_arguments.h"
#include "host/database_session.h"
#include "painter/object/messages.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/parts/design.h"
#include "painter/views/design_view.h"
#include "resources/resources.h"
#include "views/row_commands.h"

namespace {

constexpr int kControlId = 5007;
constexpr unsigned kViewName = 4070;
constexpr unsigned kRetrieve = 1994;
constexpr unsigned kCancel = 1998;

constexpr std::uintptr_t kRefresh = 1;
// What a person changes in one go is shown once.
constexpr UINT kPause = 200;

void TellArrived(KX_APPRECORD* app, long rows) {
    constexpr unsigned kRetrieving = 5404;
    const std::string count[] = {std::to_string(rows)};
    kxsysMessageById(app, zvResources(), kRetrieving, KXMSG_PLAIN, count);
}

// While it lives, the button that retrieves cancels. The document may go first.
class CancelButton {
  public:
    CancelButton(KX_APPRECORD* app, HWND document) : app_(app), document_(document) {
        kxsysSwapCommand(app_, document_, kRetrieve, kCancel);
        kxsysSetCommandState(app_, document_, kCancel, KXCMD_ENABLED);
        TellArrived(app_, 0);
    }
    ~CancelButton() {
        kxsysSwapCommand(app_, document_, kCancel, kRetrieve);
        if (IsWindow(document_)) kxsysMessageById(app_, zvResources(), PZVTEXT_READY, KXMSG_PLAIN);
    }
    CancelButton(const CancelButton&) = delete;
    CancelButton& operator=(const CancelButton&) = delete;

  private:
    KX_APPRECORD* app_;
    HWND document_;
};

// All its work begins with a tick of its timer, so that neither a command nor a change of the design waits
// for the database. While it retrieves or asks, messages come through: any of them may close it.
class CKXWS_PreviewView final : public CKXWS_View {
  public:
    CKXWS_PreviewView(std::shared_ptr<KXServiceRegistry> registry, std::shared_ptr<IVS_ViewSite> site)
        : CKXWS_View(std::move(registry), std::move(site), PZVIEW_PREVIEW) {}

    HRESULT QueryClose() override { return refusesClose() ? E_FAIL : S_OK; }
    std::string GetTitle() const override {
        const PZV_PAINTER* shown = painter();
        return shown ? pzvViewTitle(*shown, kViewName) : std::string();
    }
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM lParam) override;

  protected:
    LRESULT windowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    void onCreate() override;
    LRESULT onCommand(const PZV_COMMANDRECORD& command) override;

  private:
    PZV_PAINTER* painter() const {
        return reinterpret_cast<PZV_PAINTER*>(pzvAsk(publisher(), PZVE_GETEDITCONTEXT));
    }
    void refreshIn(UINT milliseconds) { SetTimer(window(), kRefresh, milliseconds, nullptr); }
    void refresh();
    bool showDesign(const PZV_PAINTER& painter);
    void keepRows(HWND former, const PZV_TABLEDEF& table, bool retrievesAtOnce);
    bool connect(const PZV_PAINTER& painter);
    bool askArguments(const PZV_PAINTER& painter);
    void retrieve(const PZV_PAINTER& painter);
    void runCommand(unsigned command);
    void showPlace();
    bool refusesClose();

    HWND control_ = nullptr;
    PZV_TABLEDEF table_;  // of what the control shows
    PZV_ENTEREDARGUMENTS arguments_;
    long arrived_ = 0;
    bool stale_ = true;  // the design is another one by now
    bool needsRows_ = false;
    bool hasRetrieved_ = false;
    bool busy_ = false;  // retrieves, or asks what it needs for it
};

void CKXWS_PreviewView::onCreate() {
    CKXWS_View::onCreate();
    refreshIn(0);
}

void CKXWS_PreviewView::refresh() {
    KillTimer(window(), kRefresh);
    const PZV_PAINTER* shown = painter();
    if (!shown || !shown->object) return;
    if (busy_) {
        // What still comes is for a design that is gone.
        needsRows_ = true;
        zveEndRetrieve(control_);
        refreshIn(kPause);
        return;
    }
    if (stale_ && !showDesign(*shown)) return;
    if (std::exchange(needsRows_, false)) retrieve(*shown);
    if (window()) showPlace();
}

bool CKXWS_PreviewView::showDesign(const PZV_PAINTER& painter) {
    constexpr unsigned kCannotRun = 3779;
    stale_ = false;
    PZV_COMPILED object = pzvWrittenObject(painter);
    PZV_TABLEDEF table = pzvReadTableDefinition(object.get());
    RECT area;
    GetClientRect(window(), &area);
    const HWND made =
        zveCreateWindow("kxzv90", "", WS_CHILD | WS_VISIBLE | WS_VSCROLL | WS_HSCROLL, 0, 0, area.right,
                        area.bottom, window(), kControlId, zvResources(), object.get());
    if (!made) {
        pzvMessageFromId(painter, window(), MB_ICONHAND, kCannotRun, {painter.objectName});
        return false;
    }
    object.release();
    const HWND former = std::exchange(control_, made);
    keepRows(former, table, kxsysProfileGetInt(painter.app, "zevo form", "PreviewRetrieve", 1) != 0);
    table_ = std::move(table);
    if (former && GetFocus() == former) ::SetFocus(made);
    if (former) DestroyWindow(former);
    return true;
}

// The rows stay as long as the table would bring the same ones. Arguments also stand in expressions, which
// only a retrieval tells them.
void CKXWS_PreviewView::keepRows(HWND former, const PZV_TABLEDEF& table, bool retrievesAtOnce) {
    const bool isSameTable = former && table == table_;
    if (table.arguments != table_.arguments) arguments_ = {};
    if (isSameTable && table.arguments.entries.empty()) {
        const std::string first = zveDescribe(former, "zevoform.firstrowonpage");
        zveShareData(former, control_);
        zveSendMessage(control_, ZVEM_GO_TO_ROW, 0, std::atol(first.c_str()));
    } else {
        needsRows_ = needsRows_ || hasRetrieved_ || (!isSameTable && retrievesAtOnce);
    }
}

bool CKXWS_PreviewView::connect(const PZV_PAINTER& shown) {
    KX_APPRECORD* app = shown.app;
    const bool connected = !app->transaction && kxdtsConnect(app, shown.title, window());
    if (PZV_PAINTER* now = connected ? painter() : nullptr) now->connectedHere = true;
    return window() && app->transaction;
}

bool CKXWS_PreviewView::askArguments(const PZV_PAINTER& shown) {
    const bool isComplete = arguments_.values.size() == table_.arguments.entries.size();
    return isComplete || (pzvArgumentsDialog(shown, window(), table_.arguments, arguments_) && window());
}

void CKXWS_PreviewView::retrieve(const PZV_PAINTER& shown) {
    if (table_.dataSource != ZVE_DATASOURCE::SELECT) return;
    KX_APPRECORD* app = shown.app;
    const std::string caption = shown.title;
    hasRetrieved_ = false;
    arrived_ = 0;
    busy_ = true;
    std::string error;
    if (connect(shown) && askArguments(shown)) {
        const CancelButton cancel(app, shown.documentWindow);
        const PZVT_ARGVALUES values{arguments_.values};
        zveSetTransObject(control_, app->transaction);
        hasRetrieved_ = zveSendMessage(control_, ZVEM_RETRIEVE, 1, reinterpret_cast<LPARAM>(&values)) >= 0;
        if (!hasRetrieved_) error = zveLastMessage(control_);
    }
    busy_ = false;
    if (window() && !error.empty()) MessageBox(window(), error, caption, MB_ICONEXCLAMATION);
}

// Which rows are in sight, beside the title.
void CKXWS_PreviewView::showPlace() {
    constexpr unsigned kRows = 5406;
    constexpr unsigned kOneRow = 5409;
    constexpr unsigned kNoRows = 5444;
    if (!control_ || busy_) return;
    const std::string rows = std::to_string(zveSendMessage(control_, ZVEM_ROW_COUNT, 0, 0));
    const std::string first = zveDescribe(control_, "zevoform.firstrowonpage");
    const std::string last = zveDescribe(control_, "zevoform.lastrowonpage");
    site().SetSubtitle(rows == "0"     ? pzvFormatFromId(kNoRows)
                       : first == last ? pzvFormatFromId(kOneRow, {first, rows})
                                       : pzvFormatFromId(kRows, {first, last, rows}));
}

bool CKXWS_PreviewView::refusesClose() {
    constexpr unsigned kRetrieving = 5420;
    const PZV_PAINTER* shown = busy_ ? painter() : nullptr;
    if (shown) pzvMessageFromId(*shown, window(), MB_ICONHAND, kRetrieving);
    return shown != nullptr;
}

void CKXWS_PreviewView::runCommand(unsigned command) {
    if (pzvAsk(publisher(), PZVE_ROWS35032, command, this)) return;
    if (command == kCancel || (command == kRetrieve && busy_)) {
        zveEndRetrieve(control_);
    } else if (command == kRetrieve) {
        arguments_.values.clear();
        needsRows_ = true;
        refreshIn(0);
    }
    pzvTurnPages(control_, command);
}

// What the control reports.
LRESULT CKXWS_PreviewView::onCommand(const PZV_COMMANDRECORD& command) {
    constexpr long kTellsEvery = 1000;
    if (!control_ || command.control != control_) return 0;
    switch (command.notification) {
        case ZVEN_RETRIEVE_ROW:
            if (++arrived_ % kTellsEvery == 0)
                if (const PZV_PAINTER* shown = painter()) TellArrived(shown->app, arrived_);
            break;
        case ZVEN_CLICK:
        case ZVEN_FOCUS_WANTED:
            activate();
            break;
        case ZVEN_SCROLLED:
        case ZVEN_PAGE_CHANGED:
        case ZVEN_ROW_CHANGED:
            showPlace();
            break;
        default:
            break;
    }
    return 0;
}

LRESULT CKXWS_PreviewView::windowProc(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_TIMER:
            refresh();
            return 0;
        case WM_SIZE:
            if (!control_) break;
            MoveWindow(control_, 0, 0, LOWORD(static_cast<WPARAM>(lParam)),
                       HIWORD(static_cast<WPARAM>(lParam)), true);
            showPlace();
            break;
        case WM_SETFOCUS:
            activate();
            if (control_) ::SetFocus(control_);
            return 0;
        default:
            break;
    }
    return CKXWS_View::windowProc(message, wParam, lParam);
}

HRESULT CKXWS_PreviewView::Notify(unsigned event, WPARAM wParam, LPARAM lParam) {
    auto* answer = reinterpret_cast<PZV_ANSWER*>(lParam);
    switch (event) {
        case PZVE_COMMAND:
            runCommand(reinterpret_cast<const PZV_COMMANDRECORD*>(wParam)->command);
            break;
        case PZVE_MODIFIED:
        case PZVE_PROPERTYCHANGE:
        case PZVE_STYLECHANGE:
            stale_ = true;
            refreshIn(kPause);
            break;
        case PZVE_OBJECTEVENT:
            site().SetTitle(reinterpret_cast<const PZV_OBJECTNAMED*>(wParam)->title);
            break;
        case PZVE_PREVIEW:
            if (hasRetrieved_ && !stale_) *answer = reinterpret_cast<PZV_ANSWER>(control_);
            break;
        case PZVE_QUERYCLOSE:
            if (!*answer && refusesClose()) *answer = 1;
            break;
        case PZVE_DISCONNECTING:
        case PZVE_HOST35009:
            zveSendMessage(control_, ZVEM_TRANSACTION_GONE, 0, 0);
            break;
        default:
            break;
    }
    return CKXWS_View::Notify(event, wParam, lParam);
}

}  // namespace

std::shared_ptr<IVS_ViewWindow> KXWS_CreatePreviewView(std::shared_ptr<KXServiceRegistry> registry,
                                                       std::shared_ptr<IVS_ViewSite> site, HWND parent) {
    if (!registry->QueryService<PZV_OPENING>()->isDone) return nullptr;
    auto view = std::make_shared<CKXWS_PreviewView>(std::move(registry), std::move(site));
    return view->create(parent) ? view : nullptr;
}
