#include "control/dialogs/progress.h"

namespace control {
namespace {

constexpr int kText = 100;

std::intptr_t Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) return 1;
    if (message != WM_COMMAND || LOWORD(wParam) != IDCANCEL) return 0;
    return DestroyWindow(dialog);
}

// Whoever cancels sees that it takes a while.
std::intptr_t LoneProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) return 1;
    if (message != WM_COMMAND || LOWORD(wParam) != IDCANCEL) return 0;
    SetDlgItemText(dialog, kText, "Cancelling...");
    EnableWindow(GetDlgItem(dialog, IDCANCEL), false);
    return 1;
}

HWND Make(HWND owner, std::string_view title, std::string_view text, DWORD hidden, DLGPROC procedure) {
    const DialogControl controls[] = {dialog::label(text, kText).at(0, 0).size(40)};
    constexpr DialogControl kButtons[] = {dialog::cancel()};
    DialogTemplate layout{title, controls, kButtons};
    layout.style &= ~hidden;
    return CreateDialogIndirectParam(nullptr, layout, owner, procedure, 0);
}

}  // namespace

void Progress::show(const std::string& text) {
    const FilledRows::Pause withAllRows;
    if (!dialog_ && std::chrono::steady_clock::now() - begun_ >= unnoticed)
        dialog_ = Make(owner_, title_, beginning_, 0, Procedure);
    if (!text.empty()) SetDlgItemText(dialog_, kText, text);
    lookout_.look();
    goesOn_ = IsWindow(owner_) && (!dialog_ || IsWindow(dialog_));
}

void LoneProgress::show(const std::string& text) {
    const FilledRows::Pause withAllRows;
    if (!dialog_) {
        dialog_ = Make(owner_, title_, text, WS_VISIBLE, LoneProcedure);
        ShowAlone(dialog_);
    }
    if (goesOn_) SetDlgItemText(dialog_, kText, text);
    lookout_.look();
    goesOn_ = goesOn_ && (!owner_ || IsWindow(owner_)) && IsWindowEnabled(GetDlgItem(dialog_, IDCANCEL));
}

}  // namespace control
