#include "win32/controls/line_as_text.h"

#include "win32/controls.h"
#include "win32/window.h"

std::optional<LRESULT> win32::AnswerAsText(QLineEdit& line, UINT message) {
    const bool changes = message == WM_CUT || message == WM_PASTE || message == WM_CLEAR;
    if (changes && line.isReadOnly()) return 0;
    switch (message) {
        case EM_GETLINECOUNT:
            return 1;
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
            line.paste();
            return 1;
        case WM_CLEAR:
            line.insert({});
            return 1;
        default:
            return std::nullopt;
    }
}
