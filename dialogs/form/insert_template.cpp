#include "dialogs/form/insert_template.h"

#include <limits>

#include "win32/choosing_keys.h"

namespace {

// What a template asks the person to replace: from "#" on, or all that stands between its parentheses.
struct Placeholder {
    std::size_t begin = 0;
    std::size_t length = 0;
};
Placeholder PlaceholderOf(std::string_view text) {
    const std::size_t mark = text.find('#');
    // "#3" is a column.
    const bool isColumn = text.find_first_of("0123456789", mark) == mark + 1;
    if (mark != std::string_view::npos && !isColumn) {
        for (const char end : {' ', ',', ')'})
            if (const std::size_t found = text.find(end, mark); found != std::string_view::npos)
                return {mark, found - mark};
        return {};
    }
    const std::size_t open = text.find('(');
    const std::size_t close = text.find(')');
    if (open == std::string_view::npos || close == std::string_view::npos || close < open) return {};
    return {open + 1, close - open - 1};
}

}  // namespace

void pzvInsertTemplateText(HWND dialog, int editId, std::string_view text) {
    const HWND edit = GetDlgItem(dialog, editId);
    const std::string inserted(text);
    int caret = 0;
    SendMessage(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&caret), 0);
    SendMessage(edit, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(inserted.c_str()));
    if (const Placeholder placeholder = PlaceholderOf(text); placeholder.length > 0) {
        const std::size_t begin = static_cast<std::size_t>(caret) + placeholder.begin;
        SendMessage(edit, EM_SETSEL, begin, static_cast<LPARAM>(begin + placeholder.length));
        SendMessage(edit, EM_SCROLLCARET, 0, 0);
    }
    SetFocus(edit);
}

void pzvInsertOperator(HWND dialog, int editId, int button) {
    pzvInsertTemplateText(dialog, editId, " " + GetDlgItemText(dialog, button) + " ");
}

void pzvOfferInserts(HWND dialog, int list, std::span<const std::string> shown) {
    ChooseByEnter(GetDlgItem(dialog, list));
    SendDlgItemMessage(dialog, list, LB_RESETCONTENT, 0, 0);
    for (const std::string& each : shown)
        SendDlgItemMessage(dialog, list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(each.c_str()));
}

std::string pzvPickedInsert(HWND dialog, int list, std::span<const std::string> inserts) {
    const LRESULT row = SendDlgItemMessage(dialog, list, LB_GETCURSEL, 0, 0);
    SendDlgItemMessage(dialog, list, LB_SETCURSEL, static_cast<WPARAM>(-1), 0);
    return row == LB_ERR ? std::string() : inserts[static_cast<std::size_t>(row)];
}

void pzvBeginInserting(HWND dialog, int editId, const std::string& text) {
    constexpr int kEnd = std::numeric_limits<int>::max();
    const HWND edit = GetDlgItem(dialog, editId);
    SetWindowText(edit, text);
    SetFocus(edit);
    SendMessage(edit, EM_SETSEL, kEnd, kEnd);
}
