// Rich text objects: outside the preview, people write the current row's text.
#include "control/window/control_window.h"

namespace control {

void ControlWindow::showRichText() {
    const std::shared_ptr<RichText> richText = report.richText;
    if (!richText || !window) return;
    if (!richTextWindow_)
        richTextWindow_ = std::make_shared<RichTextWindow>(
            window, *report.object, module_, [this](zve::RowId row, int column, const std::string& text) {
                return current_ == row && !readOnly() && editing.takeText(column, text);
            });
    const std::shared_ptr<RichTextWindow> writing = richTextWindow_;
    const bool isTaken = takeRichText();
    if (isPreview())
        writing->hide();
    else
        writing->show(*richText, currentRow(), isTaken);
}

bool ControlWindow::takeRichText() {
    const std::shared_ptr<RichText> richText = report.richText;
    const std::shared_ptr<RichTextWindow> writing = richTextWindow_;
    if (!writing || !richText) return true;
    const bool isTaken = writing->take(*richText);
    if (richText->wasWritten() && richText == report.richText) report.richTextWritten();
    return isTaken;
}

// The windows were made for what the object said of them.
void ControlWindow::renewRichText() {
    if (!richTextWindow_ || richTextWindow_->isFor(*report.object)) return;
    takeRichText();
    richTextWindow_.reset();
}

std::optional<LRESULT> ControlWindow::handleRichText(UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr UINT kFirst = 3000, kLast = 3126;
    const std::shared_ptr<RichTextWindow> writing = richTextWindow_;
    if (!writing) return std::nullopt;
    if (message >= kFirst && message <= kLast) return writing->handle(message, wParam, lParam);
    if (message == WM_SETFOCUS && !isPreview()) return writing->handle(ZVEM_FOCUS_TEXT, 0, 0);
    if (message == WM_COMMAND && HIWORD(wParam) == EN_SETFOCUS) {
        writing->focused(reinterpret_cast<HWND>(lParam));
        notify(ZVEN_FOCUS_WANTED);
        return 0;
    }
    const bool leaves = message == WM_COMMAND && HIWORD(wParam) == EN_KILLFOCUS;
    if (!leaves && message != ZVEM_ACCEPT_EDIT) return std::nullopt;
    return takeRichText() ? 0 : -1;
}

}  // namespace control
