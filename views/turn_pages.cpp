#include "views/turn_pages.h"

#include <algorithm>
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

bool pzvTurnPages(HWND control, unsigned command) {
    const auto found = std::ranges::find(kPageCommands, command, &PageCommand::command);
    if (found == std::end(kPageCommands)) return false;
    zveSendMessage(control, found->message, 0, found->row);
    return true;
}
