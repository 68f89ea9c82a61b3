#include "views/row_commands.h"

#include <algorithm>
#include <iterator>

namespace {

struct PageCommand {
    unsigned command;
    UINT message;
    LPARAM row;
};
constexpr LPARAM kLastRow = 99999999;
constexpr PageCommand kPageCommands[] = {
    {2000, ZVEM_GO_TO_ROW, 1},
    {2002, ZVEM_NEXT_PAGE, 0},
    {2004, ZVEM_PRIOR_PAGE, 0},
    {2006, ZVEM_GO_TO_ROW, kLastRow},
};

}  // namespace

bool pzvTurnPages(HWND control, unsigned command) {
    const auto found = std::ranges::find(kPageCommands, command, &PageCommand::command);
    if (found == std::end(kPageCommands)) return false;
    zveSendMessage(control, found->message, 0, found->row);
    return true;
}
