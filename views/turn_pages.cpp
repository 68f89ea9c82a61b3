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

}  // namespace

bool pzvIsOnPage(HWND control, long row) {
    return row >= std::atol(zveDescribe(control, "zevoform.firstrowonpage").c_str()) &&
           row <= std::atol(zveDescribe(control, "zevoform.lastrowonpage").c_str());
}

bool pzvTurnPages(HWND control, unsigned command) {
    const auto found = std::ranges::find(kPageCommands, command, &PageCommand::command);
    if (found == std::end(kPageCommands)) return false;
    zveSendMessage(control, found->message, 0, found->row);
    // What is done to the current row next is done to one that the person sees.
    if (!pzvIsOnPage(control, zveSendMessage(control, ZVEM_CURRENT_ROW, 0, 0)))
        zveSetCurrentCell(control, std::atol(zveDescribe(control, "zevoform.firstrowonpage").c_str()),
                          static_cast<int>(zveSendMessage(control, ZVEM_CURRENT_COLUMN, 0, 0)));
    return true;
}
