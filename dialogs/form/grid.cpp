#include <algorithm>

#include "control/control.h"
#include "control/dialogs/drag_lists.h"
#include "dialogs/form/fields.h"

namespace forms {
namespace {

long RowCount(HWND grid) {
    return static_cast<long>(zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0));
}

std::size_t ColumnCount(HWND grid) {
    return zveGetControlObject(grid)->object.tableColumnCount();
}

bool IsShown(HWND grid) {
    return (GetWindowLong(grid, GWL_STYLE) & WS_VISIBLE) != 0;
}

bool HasText(HWND grid, long row) {
    std::string text;
    for (int column = 1; column <= static_cast<int>(ColumnCount(grid)); ++column)
        if (zveGetItemString(grid, row, column, &text) == 0 && !text.empty()) return true;
    return false;
}

void GoTo(HWND grid, long row) {
    zveSendMessage(grid, ZVEM_GO_TO_ROW, 0, row);
    zveSetCurrentCell(grid, row, 1);
    SetFocus(grid);
}

// The buttons of a page are its sheet's.
void Confirm(HWND dialog, HWND grid) {
    zveSetActionCode(grid, 1);
    const bool isPage = (GetWindowLong(dialog, GWL_STYLE) & WS_CHILD) != 0;
    PostMessage(isPage ? GetParent(dialog) : dialog, WM_COMMAND, IDOK, 0);
}

}  // namespace

void FillCellList(HWND dialog, int grid, int column, std::span<const std::string> words) {
    const auto list = reinterpret_cast<HWND>(
        zveSendMessage(GetDlgItem(dialog, grid), ZVEM_CHILD, static_cast<WPARAM>(column), 0));
    while (zveSendMessage(list, ZVEM_DELETE_ROW, 0, 1) >= 0 && RowCount(list) > 0) continue;
    for (const std::string& word : words)
        zveSetItemString(list, static_cast<long>(zveSendMessage(list, ZVEM_INSERT_ROW, 0, 0)), 1,
                         word.c_str());
}

void Grid::open(const Place& place) const {
    constexpr WPARAM kInDialog = 2;
    zveSendMessage(GetDlgItem(place.dialog, control), ZVEM_GRID_MODE, kInDialog, 0);
}

// Without a need a cell stays, and with it what is being typed.
void Grid::show(const Place& place, const Value& rows) const {
    const HWND grid = GetDlgItem(place.dialog, control);
    if (!IsShown(grid)) return;
    const auto count = static_cast<long>(rows.size());
    while (RowCount(grid) > count && zveSendMessage(grid, ZVEM_DELETE_ROW, 0, RowCount(grid)) >= 0) continue;
    while (RowCount(grid) < count && zveSendMessage(grid, ZVEM_INSERT_ROW, 0, 0) > 0) continue;
    Value shown;
    read(place, shown);
    for (std::size_t row = 0; row < std::min(rows.size(), shown.size()); ++row)
        for (std::size_t column = 0; column < std::min(rows[row].size(), shown[row].size()); ++column)
            if (const std::string& text = rows[row][column]; text != shown[row][column])
                zveSetItemString(grid, static_cast<long>(row) + 1, static_cast<int>(column) + 1,
                                 text.empty() ? nullptr : text.c_str());
    if (remove) EnableWindow(GetDlgItem(place.dialog, remove), count > 1);
}

bool Grid::read(const Place& place, Value& rows) const {
    const HWND grid = GetDlgItem(place.dialog, control);
    if (!IsShown(grid)) return true;
    rows.assign(static_cast<std::size_t>(RowCount(grid)), Cells(ColumnCount(grid)));
    for (std::size_t row = 0; row < rows.size(); ++row)
        for (std::size_t column = 0; column < rows[row].size(); ++column)
            zveGetItemString(grid, static_cast<long>(row) + 1, static_cast<int>(column) + 1,
                             &rows[row][column]);
    return true;
}

bool Grid::accept(const Place& place) const {
    const HWND grid = GetDlgItem(place.dialog, control);
    return !IsShown(grid) || zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0) >= 0;
}

void Grid::use(const Place& place, int used, unsigned notification) const {
    const HWND grid = GetDlgItem(place.dialog, control);
    if (used == control && (notification == ZVEN_INSERT_KEY || notification == ZVEN_DELETE_KEY)) {
        const int button = notification == ZVEN_INSERT_KEY ? insert : remove;
        if (button) zveSetActionCode(grid, 1);
        // Later, since the cell that has the key may go.
        if (button) PostMessage(GetDlgItem(place.dialog, button), BM_CLICK, 0, 0);
        return;
    }
    const bool isClick = notification == BN_CLICKED;
    const bool canGrow = add || grows;
    const auto current = static_cast<long>(zveSendMessage(grid, ZVEM_CURRENT_ROW, 0, 0));
    const bool isInDialog = GetDlgItem(place.dialog, IDOK) != nullptr;
    const bool endsLastRow =
        notification == ZVEN_TAB_OUT || (notification == ZVEN_ENTER && current == RowCount(grid));
    // Behind the last cell a new row begins; from an empty one Tab leads out.
    const bool goesOn =
        notification == ZVEN_PAST_END || (endsLastRow && canGrow && HasText(grid, RowCount(grid)));
    const auto insertBefore = [&](long row) {
        if (RowCount(grid) < most && accept(place))
            GoTo(grid, static_cast<long>(zveSendMessage(grid, ZVEM_INSERT_ROW, 0, row)));
    };
    if (used == control && notification == ZVEN_ENTER && (add ? isInDialog : !grows && RowCount(grid) == 1)) {
        Confirm(place.dialog, grid);
    } else if (used == control && !goesOn &&
               (notification == ZVEN_TAB_OUT || notification == ZVEN_TAB_BACK)) {
        control::LeaveList(grid, notification == ZVEN_TAB_OUT);
    } else if (used == control && notification == ZVEN_BUTTON_CLICKED) {
        zveSendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0);
    } else if (add && used == add && isClick) {
        insertBefore(0);
    } else if (canGrow && used == control && goesOn) {
        insertBefore(current + 1);
    } else if (insert && used == insert && isClick) {
        insertBefore(current);
    } else if (remove && used == remove && isClick) {
        zveSendMessage(grid, ZVEM_DELETE_ROW, 0, 0);
        SetFocus(grid);
    } else {
        return;
    }
    if (remove) EnableWindow(GetDlgItem(place.dialog, remove), RowCount(grid) > 1);
}

bool Grid::isChange(int used, unsigned notification) const {
    if (used == control) return notification == ZVEN_ITEM_CHANGED || notification == ZVEN_EDIT_TYPED;
    return used && notification == BN_CLICKED && (used == add || used == remove || used == insert);
}

}  // namespace forms
