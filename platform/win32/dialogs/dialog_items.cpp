// Shorthand for a dialog's controls.
#include <charconv>

#include "ascii/ascii.h"
#include "win32/dialogs.h"

namespace {

template <class Number>
bool ReadNumber(std::string_view text, Number& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

std::string GetDlgItemText(HWND dialog, int id) {
    return GetWindowText(GetDlgItem(dialog, id));
}

bool SetDlgItemText(HWND dialog, int id, std::string_view text) {
    return SetWindowText(GetDlgItem(dialog, id), text);
}

UINT GetDlgItemInt(HWND dialog, int id, bool* translated, bool isSigned) {
    const std::string text = GetDlgItemText(dialog, id);
    int number = 0;
    UINT positive = 0;
    const bool isNumber =
        isSigned ? ReadNumber(ascii::trimmed(text), number) : ReadNumber(ascii::trimmed(text), positive);
    if (translated) *translated = isNumber;
    if (!isNumber) return 0;
    return isSigned ? static_cast<UINT>(number) : positive;
}

bool SetDlgItemInt(HWND dialog, int id, UINT value, bool isSigned) {
    return SetDlgItemText(dialog, id,
                          isSigned ? std::to_string(static_cast<int>(value)) : std::to_string(value));
}

LRESULT SendDlgItemMessage(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam) {
    return SendMessage(GetDlgItem(dialog, id), message, wParam, lParam);
}

bool CheckDlgButton(HWND dialog, int id, WPARAM state) {
    SendDlgItemMessage(dialog, id, BM_SETCHECK, state, 0);
    return IsWindow(GetDlgItem(dialog, id));
}

WPARAM IsDlgButtonChecked(HWND dialog, int id) {
    return static_cast<WPARAM>(SendDlgItemMessage(dialog, id, BM_GETCHECK, 0, 0));
}

bool CheckRadioButton(HWND dialog, int first, int last, int checked) {
    for (int id = first; id <= last; ++id)
        CheckDlgButton(dialog, id, id == checked ? BST_CHECKED : BST_UNCHECKED);
    return IsWindow(GetDlgItem(dialog, checked));
}
