#include "control/dialogs/progress.h"

namespace control {
namespace {

constexpr int kText = 100;

std::intptr_t Procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) return 1;
    if (message != WM_COMMAND || LOWORD(wParam) != IDCANCEL) return 0;
    return DestroyWindow(dialog);
}

}  // namespace

void Progress::show(const std::string& text) {
    if (!dialog_ && std::chrono::steady_clock::now() - begun_ >= unnoticed) {
        const DialogControl controls[] = {dialog::label(beginning_, kText).at(0, 0).size(40)};
        constexpr DialogControl buttons[] = {dialog::cancel()};
        dialog_ = CreateDialogIndirectParam(nullptr, {title_, controls, buttons}, owner_, Procedure, 0);
    }
    if (!text.empty()) SetDlgItemText(dialog_, kText, text);
    lookout_.look();
    goesOn_ = IsWindow(owner_) && (!dialog_ || IsWindow(dialog_));
}

}  // namespace control
