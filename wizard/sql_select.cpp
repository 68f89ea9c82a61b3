#include "wizard/sql_select.h"

#include "dialogs/rows/governor_refusals.h"
#include "resources/resources.h"
#include "wizard/choice.h"
#include "wizard/wizard.h"

namespace {

// Both come after what led to them has been dealt with.
constexpr UINT kGoOn = WM_USER + 976;
constexpr UINT kOpenAgain = WM_USER + 977;

// Where each wizard goes on, by PZV_NEWSTYLE.
constexpr std::string_view kPages[] = {"k12_zvcomposite/2", "k13_zvcrosstab/2", "k14_zvfreeform/2",
                                       "k15_zvgraph/2",     "k16_zvgrid/2",     "k17_zvgroup/2",
                                       "k18_zvlabel/2",     "k19_zvnup/2",      "k20_zvole2/2",
                                       "k21_zvrichtext/2",  "k22_zvtabular/2"};

std::string_view PageOf(int style) {
    const bool isKnown = style > 0 && style <= std::ssize(kPages);
    return isKnown ? kPages[style - 1] : std::string_view();
}

}  // namespace

HWND CPZV_SqlSelect::Run() {
    PZV_SHEETDESC description;
    description.module = zvResources();
    description.windowKind = KXWINDOW_PAINTER;
    description.icon = 2999;
    description.owner = shared_from_this();
    if (!kxsysCreateSheet(app_, description)) return nullptr;
    openPane();
    return document_;
}

void CPZV_SqlSelect::openPane() {
    if (!app_->transaction && !wizard::Connect(document_)) return;
    const PZV_MAYSELECT mayAsk = [app = app_](HWND pane, const std::string& sql) {
        return pzvGovernorAllows(app, pane, *app->transaction, sql);
    };
    select_.keepsRows = pzvGovernorKeepsRows(app_);
    pane_ = pzvSqlSelectPane(document_, *app_->transaction, select_, mayAsk,
                             [this](bool isChosen) { end(isChosen); });
    SetWindowText(GetParent(document_), GetWindowText(pane_.window));
    makeRoom();
}

// Where new documents are too small for it, this one grows.
void CPZV_SqlSelect::makeRoom() {
    RECT room, least, frame;
    GetClientRect(document_, &room);
    MoveWindow(pane_.window, 0, 0, room.right, room.bottom, true);
    GetClientRect(pane_.window, &least);
    const HWND caption = GetParent(document_);
    GetWindowRect(caption, &frame);
    if (least.right > room.right || least.bottom > room.bottom)
        SetWindowPos(caption, nullptr, 0, 0, frame.right - frame.left + least.right - room.right,
                     frame.bottom - frame.top + least.bottom - room.bottom,
                     SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// It can't do without the connection that is about to end; what the person has done goes on with the next
// one.
void CPZV_SqlSelect::keepPane() {
    if (!pane_.window || hasEnded_) return;
    select_ = *pane_.select;
    DestroyWindow(pane_.window);
    pane_ = {};
    PostMessage(document_, kOpenAgain, 0, 0);
}

bool CPZV_SqlSelect::mayClose() {
    if (pane_.window && !hasEnded_) SendMessage(pane_.window, WM_COMMAND, IDCANCEL, 0);
    return hasEnded_ || !pane_.window;
}

void CPZV_SqlSelect::end(bool isChosen) {
    hasEnded_ = true;
    wizard::Choice& choice = wizard::TheChoice();
    const bool isAwaited = isChosen && choice.awaitsSelect && choice.selectDocument == document_;
    if (isAwaited) {
        choice.select = pane_.select->sql;
        choice.readSource(pane_.select->arguments);
    }
    PostMessage(document_, kGoOn, isAwaited, 0);
}

void CPZV_SqlSelect::goOn() {
    const std::string_view page = PageOf(style_);
    const auto host = app_->serviceRegistry->QueryService<wizard::Host>();
    if (host && !page.empty()) host->goOn(page);
}

LRESULT CPZV_SqlSelect::DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:
            document_ = document;
            return 0;
        case WM_SIZE:
            MoveWindow(pane_.window, 0, 0, LOWORD(static_cast<WPARAM>(lParam)),
                       HIWORD(static_cast<WPARAM>(lParam)), true);
            return 0;
        case WM_SETFOCUS:
            SetFocus(pane_.window);
            return 0;
        case WM_CLOSE:
        case WM_QUERYENDSESSION:
            return !mayClose();
        case KXFM_DISCONNECTING:
            keepPane();
            return 0;
        case kOpenAgain:
            openPane();
            return 0;
        case kGoOn:
            SendMessage(GetParent(document), WM_CLOSE, 0, 0);
            if (wParam) goOn();
            return 0;
        case WM_NCDESTROY:
            if (wizard::TheChoice().selectDocument == document) wizard::TheChoice().selectDocument = nullptr;
            return 0;
        default:
            return 0;
    }
}
