// Rich text objects: outside the preview, people write the current row's letter.
#include "control/window/control_window.h"

namespace control {

void ControlWindow::showLetter() {
    const std::shared_ptr<Letter> letter = report.letter;
    if (!letter || !window) return;
    if (!letterWindow_)
        letterWindow_ = std::make_shared<LetterWindow>(
            window, *report.object, module_, [this](zve::RowId row, int column, const std::string& text) {
                return current_ == row && !readOnly() && editing.takeText(column, text);
            });
    const std::shared_ptr<LetterWindow> writing = letterWindow_;
    const bool isTaken = takeLetter();
    if (isPreview())
        writing->hide();
    else
        writing->show(*letter, currentRow(), isTaken);
}

bool ControlWindow::takeLetter() {
    const std::shared_ptr<Letter> letter = report.letter;
    const std::shared_ptr<LetterWindow> writing = letterWindow_;
    if (!writing || !letter) return true;
    const bool isTaken = writing->take(*letter);
    if (letter->wasWritten() && letter == report.letter) report.letterWritten();
    return isTaken;
}

// The windows were made for what the object said of them.
void ControlWindow::renewLetter() {
    if (!letterWindow_ || letterWindow_->isFor(*report.object)) return;
    takeLetter();
    letterWindow_.reset();
}

std::optional<LRESULT> ControlWindow::handleLetter(UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr UINT kFirst = 3000, kLast = 3126;
    const std::shared_ptr<LetterWindow> writing = letterWindow_;
    if (!writing) return std::nullopt;
    if (message >= kFirst && message <= kLast) return writing->handle(message, wParam, lParam);
    if (message == WM_SETFOCUS && !isPreview()) return writing->handle(ZVEM_FOCUS_TEXT, 0, 0);
    if (message == WM_COMMAND && HIWORD(wParam) == EN_SETFOCUS) {
        writing->focused(reinterpret_cast<HWND>(lParam));
        return notify(ZVEN_FOCUS_WANTED), 0;
    }
    const bool leaves = message == WM_COMMAND && HIWORD(wParam) == EN_KILLFOCUS;
    if (!leaves && message != ZVEM_ACCEPT_EDIT) return std::nullopt;
    return takeLetter() ? 0 : -1;
}

}  // namespace control
