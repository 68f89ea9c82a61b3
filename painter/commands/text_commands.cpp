#include "painter/commands/text_commands.h"

#include <algorithm>

#include "host/commands.h"

namespace {

constexpr PZV_TEXTCOMMAND kCommands[] = {
    {IDM_CUT, RTCM_CUT, WM_CUT},
    {IDM_COPY, RTCM_COPY, WM_COPY},
    {IDM_PASTE, RTCM_PASTE, WM_PASTE},
    {IDM_DELETE, RTCM_DELETE, WM_CLEAR},
    {IDM_SELECT_ALL, RTCM_SELECTALL, EM_SETSEL},
    {IDM_SELECT_COLUMNS, RTCM_SELECTLINE},
    {IDM_SELECT_TEXT, RTCM_SELECTWORD},
    {IDM_SELECT_LEFT, RTCM_SELECTLEFT},
    {IDM_SELECT_RIGHT, RTCM_SELECTRIGHT},
    {IDM_SELECT_ABOVE, RTCM_SELECTABOVE},
    {IDM_SELECT_BELOW, RTCM_SELECTBELOW},
};

}  // namespace

const PZV_TEXTCOMMAND* pzvFindTextCommand(unsigned command) {
    const auto found = std::ranges::find(kCommands, command, &PZV_TEXTCOMMAND::command);
    return found == std::end(kCommands) ? nullptr : found;
}

bool pzvIsTypedIn(HWND window) {
    return SendMessage(window, EM_GETLINECOUNT, 0, 0) > 0;
}

bool pzvEditLine(HWND window, unsigned command) {
    const PZV_TEXTCOMMAND* const edit = pzvFindTextCommand(command);
    if (!window || !edit || !edit->toLine) return false;
    constexpr LPARAM kToItsEnd = -1;  // of a selection
    SendMessage(window, edit->toLine, 0, kToItsEnd);
    return true;
}
