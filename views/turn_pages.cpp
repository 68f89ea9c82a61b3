#include "views/turn_pages.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "host/commands.h"

namespace {

struct PageCommand {
    unsigned command;
    UINT message;
    LPARAM row;
};
constexpr LPARAM kLastRow = 99999999;
constexpr PageCommand kPageCommands[] = {
    {IDM_FIRST_PAGE, ZVEM_GO_TO_ROW, 1},
    {IDM_NEXT_PAGE, ZVEM_NEXT_PAGE, 0},
    {IDM_PRIOR_PAGE, ZVEM_PRIOR_PAGE, 0},
    {IDM_LAST_PAGE, ZVEM_GO_TO_ROW, kLastRow},
};

long RowAt(HWND control, const char* edge) {
    return std::atol(zveDescribe(control, edge).c_str());
}

bool HasCurrentRowInSight(HWND control) {
    const long row = zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0);
    return row >= RowAt(control, "zevoform.firstrowonpage") &&
           row <= RowAt(control, "zevoform.lastrowonpage");
}

}  // namespace

bool pzvSeesCurrentRow(HWND control) {
    const bool sees = HasCurrentRowInSight(control);
    if (!sees) zveSendMessage(control, ZVEM_SHOW_ROW, 0, 0);
    return sees;
}

bool pzvGoToClickedRow(HWND control) {
    if (control != GetFocus() && !IsChild(control, GetFocus())) SetFocus(control);
    const auto told = [control](UINT message) {
        return static_cast<int>(zveSendMessage(control, message, 0, 0));
    };
    const int row = told(ZVEM_CLICKED_ROW), column = told(ZVEM_CLICKED_COLUMN);
    return !row || zveSetCurrentCell(control, row, column ? column : told(ZVEM_CURRENT_COLUMN)) == 0;
}

bool pzvTurnPages(HWND control, unsigned command) {
    const auto found = std::ranges::find(kPageCommands, command, &PageCommand::command);
    if (found == std::end(kPageCommands)) return false;
    zveSendMessage(control, found->message, 0, found->row);
    // What is done to the current row next is done to one that the person sees.
    if (!HasCurrentRowInSight(control))
        zveSetCurrentCell(control, RowAt(control, "zevoform.firstrowonpage"),
                          static_cast<int>(zveSendMessage(control, ZVEM_CURRENT_COLUMN, 0, 0)));
    return true;
}
