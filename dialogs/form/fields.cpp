#include "dialogs/form/fields.h"

#include <algorithm>

#include "painter/object/measures.h"
#include "runtime/runtime.h"

namespace forms {
namespace {

LRESULT Send(const Place& place, int control, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
    return SendDlgItemMessage(place.dialog, control, message, wParam, lParam);
}

LPARAM Address(const std::string& text) {
    return reinterpret_cast<LPARAM>(text.c_str());
}

// Without a need the text stays, and with it the caret and what can be undone.
void SetText(const Place& place, int control, const std::string& text) {
    if (GetDlgItemText(place.dialog, control) != text) SetDlgItemText(place.dialog, control, text);
}

bool IsChecked(const Place& place, int control) {
    return IsDlgButtonChecked(place.dialog, control) == BST_CHECKED;
}

int ChosenRow(const Place& place, int control) {
    return static_cast<int>(Send(place, control, CB_GETCURSEL));
}

std::string OneLineEnd(std::string text) {
    std::erase(text, '\r');
    return text;
}

bool IsTyped(int used, unsigned notification, int control) {
    return used == control && notification == EN_CHANGE;
}

bool IsClick(int used, unsigned notification, int control) {
    return used == control && notification == BN_CLICKED;
}

bool IsChosen(int used, unsigned notification, int control) {
    return used == control && (notification == CBN_SELCHANGE || notification == CBN_EDITCHANGE);
}

}  // namespace

void AddChoice(HWND dialog, int control, const std::string& text, int value) {
    const LRESULT row = SendDlgItemMessage(dialog, control, CB_ADDSTRING, 0, Address(text));
    SendDlgItemMessage(dialog, control, CB_SETITEMDATA, static_cast<WPARAM>(row), value);
}

void FillChoice(HWND dialog, int control, std::span<const Option> options) {
    SendDlgItemMessage(dialog, control, CB_RESETCONTENT, 0, 0);
    for (const Option& option : options) AddChoice(dialog, control, std::string(option.text), option.value);
}

void FillWords(HWND dialog, int control, std::span<const std::string> words) {
    SendDlgItemMessage(dialog, control, CB_RESETCONTENT, 0, 0);
    for (const std::string& word : words) SendDlgItemMessage(dialog, control, CB_ADDSTRING, 0, Address(word));
}

void ShowInColor(HWND dialog, int control, const std::string& text, std::optional<DWORD> color) {
    const HWND shown = GetDlgItem(dialog, control);
    SetWindowLong(shown, GWL_USERDATA, color.value_or(GetSysColor(COLOR_BTNTEXT)));
    SetWindowText(shown, text);
    InvalidateRect(shown, nullptr, true);
}

void DrawInColor(const DRAWITEMSTRUCT& item) {
    SetTextColor(item.hDC, static_cast<DWORD>(GetWindowLong(item.hwndItem, GWL_USERDATA)));
    SetBkMode(item.hDC, TRANSPARENT);
    RECT place = item.rcItem;
    DrawText(item.hDC, GetWindowText(item.hwndItem), &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

// ---- Text ----

void Text::open(const Place& place) const {
    if (most > 0) Send(place, control, EM_LIMITTEXT, static_cast<WPARAM>(most));
}

void Text::show(const Place& place, const std::string& text) const {
    SetText(place, control, text);
}

bool Text::read(const Place& place, std::string& text) const {
    text = GetDlgItemText(place.dialog, control);
    return true;
}

bool Text::isChange(int used, unsigned notification) const {
    return IsTyped(used, notification, control);
}

void Lines::show(const Place& place, const std::string& text) const {
    if (OneLineEnd(GetDlgItemText(place.dialog, control)) != OneLineEnd(text))
        SetDlgItemText(place.dialog, control, text);
}

bool Lines::read(const Place& place, std::string& text) const {
    std::string typed = OneLineEnd(GetDlgItemText(place.dialog, control));
    // What wasn't touched keeps its own line ends.
    if (typed != OneLineEnd(text)) text = std::move(typed);
    return true;
}

// ---- Numbers ----

void Number::show(const Place& place, int number) const {
    SetText(place, control, std::to_string(number));
}

bool Number::read(const Place& place, int& number) const {
    bool isNumber = false;
    const auto typed = static_cast<int>(GetDlgItemInt(place.dialog, control, &isNumber, true));
    if (!isNumber || typed < least || typed > most) return false;
    number = typed;
    return true;
}

bool Number::isChange(int used, unsigned notification) const {
    return IsTyped(used, notification, control);
}

void Count::show(const Place& place, int number) const {
    SetText(place, control, std::to_string(number));
}

bool Count::read(const Place& place, int& number) const {
    number = static_cast<int>(GetDlgItemInt(place.dialog, control, nullptr, true));
    return true;
}

bool Count::isChange(int used, unsigned notification) const {
    return IsTyped(used, notification, control);
}

void Measure::open(const Place& place) const {
    constexpr WPARAM kCharacters = 6;
    Send(place, control, EM_LIMITTEXT, kCharacters);
}

void Measure::show(const Place& place, int length) const {
    SetText(place, control, pzvFormatThousandths(length, place.units));
}

bool Measure::read(const Place& place, int& length) const {
    length = pzvReadThousandths(GetDlgItemText(place.dialog, control), place.units);
    if (length < least || length > most) length = 0;
    return true;
}

bool Measure::isChange(int used, unsigned notification) const {
    return IsTyped(used, notification, control);
}

// ---- Buttons ----

void Check::show(const Place& place, bool checked) const {
    CheckDlgButton(place.dialog, control, checked ? BST_CHECKED : BST_UNCHECKED);
}

bool Check::read(const Place& place, bool& checked) const {
    checked = IsChecked(place, control);
    return true;
}

bool Check::isChange(int used, unsigned notification) const {
    return IsClick(used, notification, control);
}

void Either::show(const Place& place, bool first) const {
    CheckDlgButton(place.dialog, control, first ? BST_CHECKED : BST_UNCHECKED);
    CheckDlgButton(place.dialog, other, first ? BST_UNCHECKED : BST_CHECKED);
}

bool Either::read(const Place& place, bool& first) const {
    first = IsChecked(place, control);
    return true;
}

bool Either::isChange(int used, unsigned notification) const {
    return IsClick(used, notification, control) || IsClick(used, notification, other);
}

void Radios::show(const Place& place, int value) const {
    const auto found = std::ranges::find(buttons, value, &Radio::value);
    const int checked = found == buttons.end() ? buttons.back().control : found->control;
    for (const Radio& button : buttons)
        CheckDlgButton(place.dialog, button.control, button.control == checked ? BST_CHECKED : BST_UNCHECKED);
}

bool Radios::read(const Place& place, int& value) const {
    for (const Radio& button : buttons)
        if (IsChecked(place, button.control)) value = button.value;
    return true;
}

bool Radios::isChange(int used, unsigned notification) const {
    return notification == BN_CLICKED && std::ranges::find(buttons, used, &Radio::control) != buttons.end();
}

// ---- Lists ----

void Choice::open(const Place& place) const {
    if (!options.empty()) FillChoice(place.dialog, control, options);
}

void Choice::show(const Place& place, int value) const {
    const auto count = static_cast<int>(Send(place, control, CB_GETCOUNT));
    int chosen = 0;
    for (int row = 0; row < count; ++row)
        if (Send(place, control, CB_GETITEMDATA, static_cast<WPARAM>(row)) == value) {
            chosen = row;
            break;
        }
    Send(place, control, CB_SETCURSEL, static_cast<WPARAM>(chosen));
}

bool Choice::read(const Place& place, int& value) const {
    const int row = ChosenRow(place, control);
    if (row >= 0) value = static_cast<int>(Send(place, control, CB_GETITEMDATA, static_cast<WPARAM>(row)));
    return true;
}

bool Choice::isChange(int used, unsigned notification) const {
    return IsChosen(used, notification, control);
}

void Word::open(const Place& place) const {
    const std::vector<std::string> texts(words.begin(), words.end());
    if (!texts.empty()) FillWords(place.dialog, control, texts);
}

void Word::show(const Place& place, const std::string& word) const {
    const LRESULT row = Send(place, control, CB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), Address(word));
    Send(place, control, CB_SETCURSEL, static_cast<WPARAM>(row));
    if (row == CB_ERR) SetText(place, control, word);
}

bool Word::read(const Place& place, std::string& word) const {
    const std::intptr_t style = GetWindowLong(GetDlgItem(place.dialog, control), GWL_STYLE);
    const bool canBeTyped = (style & CBS_DROPDOWNLIST) == CBS_DROPDOWN;
    // A word that the list lacks stays until another one is chosen.
    if (canBeTyped || ChosenRow(place, control) >= 0) word = GetDlgItemText(place.dialog, control);
    return true;
}

bool Word::isChange(int used, unsigned notification) const {
    return IsChosen(used, notification, control);
}

void Selection::show(const Place& place, const std::vector<int>& rows) const {
    Send(place, control, LB_SETSEL, FALSE, -1);
    for (const int row : rows)
        if (Send(place, control, LB_SETSEL, TRUE, row) == LB_ERR)  // a list in which one row is chosen
            Send(place, control, LB_SETCURSEL, static_cast<WPARAM>(row));
    Send(place, control, LB_SETTOPINDEX, 0);
}

bool Selection::read(const Place& place, std::vector<int>& rows) const {
    rows.clear();
    const auto count = static_cast<int>(Send(place, control, LB_GETCOUNT));
    for (int row = 0; row < count; ++row)
        if (Send(place, control, LB_GETSEL, static_cast<WPARAM>(row)) > 0) rows.push_back(row);
    return true;
}

bool Selection::isChange(int used, unsigned notification) const {
    return used == control && notification == LBN_SELCHANGE;
}

void Row::show(const Place& place, int row) const {
    if (row < 0) return;
    LVITEM item;
    item.state = item.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
    Send(place, control, LVM_SETITEMSTATE, static_cast<WPARAM>(row), reinterpret_cast<LPARAM>(&item));
    Send(place, control, LVM_ENSUREVISIBLE, static_cast<WPARAM>(row));
}

bool Row::read(const Place& place, int& row) const {
    row = static_cast<int>(Send(place, control, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
    return true;
}

bool Row::isChange(int used, unsigned notification) const {
    return used == control && notification == LVN_ITEMCHANGED;
}

// ---- Colours ----

void Color::show(const Place& place, DWORD color) const {
    kxvmColorListSet(GetDlgItem(place.dialog, control), color);
}

bool Color::read(const Place& place, DWORD& color) const {
    color = kxvmColorListGet(GetDlgItem(place.dialog, control));
    return true;
}

bool Color::isChange(int used, unsigned notification) const {
    return IsChosen(used, notification, control);
}

}  // namespace forms
