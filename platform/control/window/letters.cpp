// Rich text objects: outside the preview, people write the current row's letter.
#include "control/window/control_window.h"
#include "engine/format/display_format.h"

namespace control {

void ControlWindow::showLetter() {
    const std::shared_ptr<Letter> letter = report.letter;
    if (!letter || !window) return;
    if (!letterWindow_)
        letterWindow_ =
            std::make_unique<LetterWindow>(window, zveGetRichTextSettings(report.object.get()),
                                           [this](zve::RowId row, int column, const std::string& text) {
                                               return takeTyped(row, column, text);
                                           });
    if (isPreview())
        letterWindow_->hide(*letter);
    else
        letterWindow_->show(*letter, currentRow());
}

bool ControlWindow::takeTyped(zve::RowId id, int column, const std::string& text) {
    const long row = report.rows->rowOf(id);
    if (!row || readOnly()) return false;
    const zve::Value value = zve::parseValue(text, report.rows->column(column).type());
    if (zve::isNull(value) && !text.empty()) {
        tell("\"" + text + "\" is no valid value here.");
        return false;
    }
    report.rows->set(row, column, value);
    return true;
}

std::optional<LRESULT> ControlWindow::handleLetter(UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr UINT kFirst = 3000, kLast = 3126;
    if (!letterWindow_) return std::nullopt;
    if (message >= kFirst && message <= kLast) return letterWindow_->handle(message, wParam, lParam);
    const bool leaves = message == WM_COMMAND && HIWORD(wParam) == EN_KILLFOCUS;
    if (!leaves && message != ZVEM_ACCEPT_EDIT) return std::nullopt;
    const std::shared_ptr<Letter> letter = report.letter;
    return letterWindow_->take(*letter) ? 0 : -1;
}

}  // namespace control
