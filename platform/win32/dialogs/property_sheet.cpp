// A property sheet is a dialog whose pages are dialogs of their own inside a tab control.
#include <QTabWidget>
#include <QVBoxLayout>
#include <algorithm>

#include "win32/core/window_object.h"
#include "win32/dialogs/dialog_window.h"

using namespace win32;

namespace {

constexpr int kTabs = 0x3020;
constexpr int kApply = 0x3021;
constexpr int kHelp = 9;
constexpr std::string_view kSheetProperty = "PropertySheet";

constexpr DialogControl kContent[] = {dialog::control(WC_TABCONTROL, kTabs, "", WS_TABSTOP)};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(),
                                      dialog::button(kApply, "&Apply").disabled(),
                                      dialog::button(kHelp, "Help")};

class Sheet {
  public:
    explicit Sheet(const PROPSHEETHEADER& header) : header_(header) {}

    std::intptr_t run();
    // Makes the pages and shows the first; ends the sheet when one can't be made.
    void open(HWND window);
    std::intptr_t answer(UINT message, WPARAM wParam, LPARAM lParam);

  private:
    struct Page {
        HWND window = nullptr;
        const PROPSHEETPAGE* description = nullptr;
        bool isMade = false;
        bool isChanged = false;
    };

    bool addPage(const PROPSHEETPAGE& description, QTabWidget& tabs);
    void hideUnusedButtons();
    void show(int number);
    void turnTo(int number);
    bool leave();
    bool takesCancel() const;
    bool apply();
    void command(int id);
    void press(WPARAM button);
    void mark(HWND page, bool changed);
    void finish(bool confirmed);
    LRESULT tell(int number, UINT code) const;
    bool isOpen() const { return IsWindow(window_); }

    const PROPSHEETHEADER& header_;
    HWND window_ = nullptr;
    std::vector<Page> pages_;
    int active_ = -1;
    bool wasApplied_ = false;
};

std::intptr_t SheetProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        auto* opened = reinterpret_cast<Sheet*>(lParam);
        SetProp(window, kSheetProperty, opened);
        opened->open(window);
        // The page in front has chosen the focus.
        return FALSE;
    }
    auto* sheet = static_cast<Sheet*>(GetProp(window, kSheetProperty));
    return sheet ? sheet->answer(message, wParam, lParam) : 0;
}

std::intptr_t Sheet::run() {
    const DialogTemplate frame(header_.pszCaption, kContent, kButtons, DialogButtons::Bottom);
    return DialogBoxIndirectParam(header_.hInstance, frame, header_.hwndParent, SheetProcedure,
                                  reinterpret_cast<LPARAM>(this));
}

bool Sheet::addPage(const PROPSHEETPAGE& description, QTabWidget& tabs) {
    const DialogTemplate* found =
        description.hInstance ? description.hInstance->dialog(description.pszTemplate) : nullptr;
    if (!found) return false;
    const HWND page = BuildDialog(description.hInstance, *found, window_, WS_CHILD);
    if (!page) return false;
    pages_.push_back({page, &description});

    TCITEM tab;
    tab.pszText = (description.dwFlags & PSP_USETITLE) ? description.pszTitle : std::string(found->title);
    const LRESULT place =
        SendDlgItemMessage(window_, kTabs, TCM_INSERTITEM, pages_.size() - 1, reinterpret_cast<LPARAM>(&tab));
    // The page lies in the tab's room, so that the sheet is large enough for the largest page.
    auto* room = new QVBoxLayout(tabs.widget(static_cast<int>(place)));
    room->setContentsMargins(0, 0, 0, 0);
    QWidget* frame = FindWindowObject(page)->frame;
    QSizePolicy policy = frame->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    frame->setSizePolicy(policy);
    room->addWidget(frame);
    return true;
}

void Sheet::hideUnusedButtons() {
    const bool help = std::ranges::any_of(
        header_.ppsp, [](const PROPSHEETPAGE& page) { return page.dwFlags & PSP_HASHELP; });
    if (!help) ShowWindow(GetDlgItem(window_, kHelp), SW_HIDE);
    if (header_.dwFlags & PSH_NOAPPLYNOW) ShowWindow(GetDlgItem(window_, kApply), SW_HIDE);
}

void Sheet::open(HWND window) {
    window_ = window;
    auto* tabs = qobject_cast<QTabWidget*>(ClientWidget(GetDlgItem(window, kTabs)));
    const bool complete =
        std::ranges::all_of(header_.ppsp, [&](const PROPSHEETPAGE& page) { return addPage(page, *tabs); });
    if (!complete || pages_.empty()) {
        EndDialog(window, -1);
        return;
    }
    // While it is hidden Qt doesn't tell the sheet's layout how large the pages have made it.
    tabs->updateGeometry();
    hideUnusedButtons();
    show(std::clamp(header_.nStartPage, 0, static_cast<int>(pages_.size()) - 1));
}

LRESULT Sheet::tell(int number, UINT code) const {
    NMHDR header{window_, 0, code};
    return SendMessage(pages_[static_cast<std::size_t>(number)].window, WM_NOTIFY, 0,
                       reinterpret_cast<LPARAM>(&header));
}

void Sheet::show(int number) {
    Page& page = pages_[static_cast<std::size_t>(number)];
    if (active_ >= 0) ShowWindow(pages_[static_cast<std::size_t>(active_)].window, SW_HIDE);
    active_ = number;
    SendDlgItemMessage(window_, kTabs, TCM_SETCURSEL, static_cast<WPARAM>(number), 0);
    ShowWindow(page.window, SW_SHOW);
    if (!std::exchange(page.isMade, true))
        InitDialog(page.window, page.description->pfnDlgProc, reinterpret_cast<LPARAM>(page.description));
    if (!isOpen()) return;
    EnableWindow(GetDlgItem(window_, kHelp), (page.description->dwFlags & PSP_HASHELP) != 0);
    tell(number, PSN_SETACTIVE);
}

bool Sheet::leave() {
    return tell(active_, PSN_KILLACTIVE) == 0 && isOpen();
}

void Sheet::turnTo(int number) {
    if (number == active_ || number < 0 || number >= static_cast<int>(pages_.size())) return;
    // Until the page in front agrees, its tab stays chosen.
    SendDlgItemMessage(window_, kTabs, TCM_SETCURSEL, static_cast<WPARAM>(active_), 0);
    if (leave()) show(number);
}

bool Sheet::apply() {
    if (!leave()) return false;
    for (int number = 0; number < static_cast<int>(pages_.size()); ++number) {
        if (!pages_[static_cast<std::size_t>(number)].isMade) continue;
        const LRESULT answer = tell(number, PSN_APPLY);
        if (!isOpen()) return false;
        if (answer == PSNRET_NOERROR) continue;
        if (number != active_) show(number);
        return false;
    }
    wasApplied_ = true;
    for (Page& page : pages_) page.isChanged = false;
    EnableWindow(GetDlgItem(window_, kApply), false);
    return true;
}

void Sheet::finish(bool confirmed) {
    for (int number = 0; !confirmed && number < static_cast<int>(pages_.size()) && isOpen(); ++number)
        if (pages_[static_cast<std::size_t>(number)].isMade) tell(number, PSN_RESET);
    // Cancel takes back only what came after the last Apply.
    EndDialog(window_, confirmed || wasApplied_ ? 1 : 0);
}

// The page in front may need Escape for itself, such as to give up a drag.
bool Sheet::takesCancel() const {
    return active_ >= 0 &&
           SendMessage(pages_[static_cast<std::size_t>(active_)].window, WM_COMMAND, IDCANCEL, 0) != 0;
}

void Sheet::command(int id) {
    if (id == IDOK && apply()) finish(true);
    if (id == IDCANCEL && !takesCancel()) finish(false);
    if (id == kApply) apply();
    if (id == kHelp) tell(active_, PSN_HELP);
}

void Sheet::press(WPARAM button) {
    struct Pressed {
        WPARAM button;
        int id;
    };
    constexpr Pressed kAll[] = {
        {PSBTN_OK, IDOK}, {PSBTN_APPLYNOW, kApply}, {PSBTN_CANCEL, IDCANCEL}, {PSBTN_HELP, kHelp}};
    for (const Pressed& entry : kAll)
        if (entry.button == button) command(entry.id);
}

void Sheet::mark(HWND window, bool changed) {
    const auto page = std::ranges::find(pages_, window, &Page::window);
    if (page == pages_.end()) return;
    page->isChanged = changed;
    EnableWindow(GetDlgItem(window_, kApply), std::ranges::any_of(pages_, &Page::isChanged));
}

std::intptr_t Sheet::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_COMMAND:
            command(LOWORD(wParam));
            return TRUE;
        case WM_NOTIFY:
            if (reinterpret_cast<const NMHDR*>(lParam)->code != TCN_SELCHANGE) return FALSE;
            turnTo(static_cast<int>(SendDlgItemMessage(window_, kTabs, TCM_GETCURSEL, 0, 0)));
            return TRUE;
        case WM_HELP:
            // The focus is on the sheet's own tabs or buttons.
            if (IsWindowEnabled(GetDlgItem(window_, kHelp))) command(kHelp);
            SetWindowLong(window_, DWL_MSGRESULT, TRUE);
            return TRUE;
        case PSM_CHANGED:
        case PSM_UNCHANGED:
            mark(reinterpret_cast<HWND>(wParam), message == PSM_CHANGED);
            return TRUE;
        case PSM_SETCURSEL:
            turnTo(static_cast<int>(wParam));
            return TRUE;
        case PSM_APPLY:
            SetWindowLong(window_, DWL_MSGRESULT, apply());
            return TRUE;
        case PSM_PRESSBUTTON:
            press(wParam);
            return TRUE;
        default:
            return FALSE;
    }
}

}  // namespace

std::intptr_t PropertySheet(const PROPSHEETHEADER& header) {
    return Sheet(header).run();
}
