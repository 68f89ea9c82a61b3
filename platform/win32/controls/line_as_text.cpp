#include "win32/controls/line_as_text.h"

#include <QApplication>
#include <QClipboard>
#include <QFocusEvent>
#include <QKeyEvent>

#include "win32/controls.h"
#include "win32/window.h"

void win32::TypedLine::focusOutEvent(QFocusEvent* event) {
    const bool opensMenu = event->reason() == Qt::MenuBarFocusReason;
    QFocusEvent leaving(QEvent::FocusOut, opensMenu ? Qt::PopupFocusReason : event->reason());
    QLineEdit::focusOutEvent(&leaving);
}

bool win32::GoToEnd(QLineEdit& line, const QKeyEvent& key) {
    const bool marks = key.modifiers() & Qt::ShiftModifier;
    if ((key.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier)) != Qt::ControlModifier) return false;
    if (key.key() == Qt::Key_Home) return line.home(marks), true;
    return key.key() == Qt::Key_End && (line.end(marks), true);
}

std::optional<LRESULT> win32::AnswerAsText(QLineEdit& line, UINT message) {
    const bool changes = message == WM_CUT || message == WM_PASTE || message == WM_CLEAR;
    if (changes && line.isReadOnly()) return 0;
    switch (message) {
        case EM_GETLINECOUNT:
            return 1;
        case EM_GETMODIFY:
            return line.isModified();
        case EM_SETSEL:
            line.selectAll();
            return 1;
        case WM_CUT:
            line.cut();
            return 1;
        case WM_COPY:
            line.copy();
            return 1;
        case WM_PASTE:
            // Qt would delete what is selected.
            if (!QApplication::clipboard()->text().isEmpty()) line.paste();
            return 1;
        case WM_CLEAR:
            line.insert({});
            return 1;
        default:
            return std::nullopt;
    }
}
