#include "control/dialogs/progress.h"

namespace control {
namespace {

constexpr int kText = 100;

std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM) {
    if (message == WM_INITDIALOG) return 1;
    if (message != WM_COMMAND || LOWORD(wParam) != IDCANCEL) return 0;
    return DestroyWindow(dialog);
}

}  // namespace

Progress::Progress(HWND owner, std::string_view title, std::string_view beginning) {
    const DialogControl controls[] = {dialog::label(beginning, kText).at(0, 0).size(40)};
    constexpr DialogControl buttons[] = {dialog::cancel()};
    dialog_ = CreateDialogIndirectParam(nullptr, {title, controls, buttons}, owner, procedure, 0);
}

void Progress::show(const std::string& text) {
    if (!text.empty()) SetDlgItemText(dialog_, kText, text);
    PumpMessages();
    last_ = GetTickCount();
}

}  // namespace control
