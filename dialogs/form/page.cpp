#include "dialogs/form/page.h"

#include <utility>

namespace forms {
namespace {

using TalkOwner = std::shared_ptr<PageTalk>;

TalkOwner* OwnerIn(HWND page) {
    return reinterpret_cast<TalkOwner*>(GetWindowLong(page, GWL_USERDATA));
}

}  // namespace

void PageTalk::setChanged(bool changed) {
    isChanged_ = changed;
    SendMessage(GetParent(dialog()), changed ? PSM_CHANGED : PSM_UNCHANGED,
                reinterpret_cast<WPARAM>(dialog()), 0);
}

void PageTalk::changed() {
    setChanged(true);
}

// Answers what keeps the page in front.
std::intptr_t PageTalk::leave(bool applies) {
    if (!IsWindowVisible(GetParent(dialog())) || isReadOnly()) return PSNRET_NOERROR;
    if (!isChanged_ && isSettled()) return PSNRET_NOERROR;
    if (!accept()) return PSNRET_INVALID;
    if (!applies || !(isChanged_ || isProposal())) return PSNRET_NOERROR;
    if (!apply()) return PSNRET_INVALID;
    setChanged(false);
    return PSNRET_NOERROR;
}

std::intptr_t PageTalk::notify(UINT code) {
    switch (code) {
        case PSN_SETACTIVE:
            // Another page, or the world outside, may have changed what its lists offer.
            if (std::exchange(wasShown_, true)) showAll();
            return 0;
        case PSN_KILLACTIVE:
        case PSN_APPLY:
            return leave(code == PSN_APPLY);
        case PSN_HELP:
            showHelp();
            return 0;
        default:
            return 0;
    }
}

void BeginPage(HWND page, std::shared_ptr<PageTalk> talk) {
    // The window's until WM_NCDESTROY.
    SetWindowLong(page, GWL_USERDATA, reinterpret_cast<std::intptr_t>(new TalkOwner(talk)));
    talk->begin(page);
}

std::intptr_t AnswerPage(HWND page, UINT message, WPARAM wParam, LPARAM lParam) {
    TalkOwner* owner = OwnerIn(page);
    if (!owner) return false;
    // While a message box of the page waits, its sheet can go.
    const TalkOwner talk = *owner;
    if (talk->handle(message, wParam, lParam)) {
        if (message == WM_COMMAND && LOWORD(wParam) == IDCANCEL) SetWindowLong(page, DWL_MSGRESULT, true);
        return true;
    }
    switch (message) {
        case WM_COMMAND:
            // Enter in one of its lists: the button is the sheet's.
            if (LOWORD(wParam) == IDOK) return SendMessage(GetParent(page), message, wParam, lParam), true;
            talk->command(LOWORD(wParam), HIWORD(wParam));
            return true;
        case WM_NOTIFY: {
            const auto& notice = *reinterpret_cast<const NMHDR*>(lParam);
            if (notice.hwndFrom != GetParent(page))
                talk->command(static_cast<int>(notice.idFrom), notice.code);
            else
                SetWindowLong(page, DWL_MSGRESULT, talk->notify(notice.code));
            return true;
        }
        case WM_NCDESTROY:
            SetWindowLong(page, GWL_USERDATA, 0);
            delete owner;
            return false;
        default:
            return false;
    }
}

bool ShowSheet(HWND owner, const std::string& caption, std::span<const PROPSHEETPAGE> pages, int first) {
    PROPSHEETHEADER sheet;
    sheet.dwFlags |= PSH_NOAPPLYNOW;
    sheet.hwndParent = owner;
    sheet.hInstance = zvResources();
    sheet.pszCaption = caption;
    sheet.nStartPage = first;
    sheet.ppsp = pages;
    return PropertySheet(sheet) == 1;
}

}  // namespace forms
