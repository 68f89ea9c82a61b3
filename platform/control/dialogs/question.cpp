#include "control/dialogs/question.h"

namespace control {

std::string TitleOf(std::string_view question, const std::string& object) {
    return std::string(question) + (object.empty() ? "" : " - " + object);
}

bool Question::ask(const DialogTemplate& layout) {
    return DialogBoxIndirectParam(nullptr, layout, control_, procedure, reinterpret_cast<LPARAM>(this)) ==
           IDOK;
}

std::intptr_t Question::procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLong(dialog, GWL_USERDATA, lParam);
        reinterpret_cast<Question*>(lParam)->open(dialog);
        return 1;
    }
    auto* self = reinterpret_cast<Question*>(GetWindowLong(dialog, GWL_USERDATA));
    const int id = LOWORD(wParam);
    if (!self || (message != WM_HELP && message != WM_COMMAND)) return 0;
    if (message == WM_HELP || id == kHelpButton.id)
        ShowHelp(self->control_, self->topic_);
    else if (id == IDOK)
        self->accept(dialog);
    else if (id == IDCANCEL)
        EndDialog(dialog, IDCANCEL);
    else
        self->command(dialog, id, HIWORD(wParam));
    return 1;
}

}  // namespace control
