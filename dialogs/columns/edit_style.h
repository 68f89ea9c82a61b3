// How a column is typed into: the page on which its edit style is set up, and the dialog that defines a named
// one in the database's catalogue. Both show a pane for each kind of style.
#pragma once

#include "dialogs/columns/column_sheet.h"

struct PZV_EDITSTYLEPAGE {
    PZV_COLUMNDRAFT* draft = nullptr;
    PZV_EDITSTYLE style{};  // as the controls showed it last
    std::string name{};
    int kind = 0;
    forms::Grid::Value options{};  // the pane's one row
    std::string mask{};
    forms::Grid::Value codes{};
    std::optional<std::string> listedChild{};  // whose columns the drop-downs offer
};
PZV_EDITSTYLEPAGE pzvEditStylePage(PZV_COLUMNDRAFT& draft);
constexpr unsigned PZV_EDITSTYLEPAGEID = 3444;
std::intptr_t PZV_PropColEditStyleProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// Begins with the draft's style. One that the catalogue has by its name is updated, any other one is added
// under the name that the person gives it. Answers the name once it is saved.
std::optional<std::string> pzvNamedStyleDialog(HWND owner, const PZV_COLUMNDRAFT& draft);
