// How a column is typed into: the page on which its edit style is set up, and the dialog that defines a named
// one in the database's catalogue. Both show a pane for each kind of style.
#pragma once

#include <map>

#include "dialogs/columns/column_sheet.h"

struct PZV_EDITSTYLEPAGE {
    PZV_COLUMNDRAFT* draft = nullptr;
    PZV_EDITSTYLE style{};  // as the controls showed it last
    std::string name{};
    int kind = 0;
    std::map<int, PZV_EDITSTYLE> left{};  // of other kinds, for whoever comes back to them
    forms::Grid::Value options{};         // the pane's one row
    std::string mask{};
    forms::Grid::Value codes{};
    std::optional<std::string> listedChild{};  // whose columns the drop-downs offer
    std::string dependents{};                  // the pane's cells that depend on others, as they are set
    std::uint32_t offered = ~0u;               // the kinds of styles that can be chosen by name
    bool isNamed = false;                      // whatever column has it
    bool hasEntryOptions = true;               // of masks: what is required, and how the focus shows
};
PZV_EDITSTYLEPAGE pzvEditStylePage(PZV_COLUMNDRAFT& draft);
constexpr unsigned PZV_EDITSTYLEPAGEID = 3444;
std::intptr_t PZV_PropColEditStyleProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// For a column that has an edit mask: what it is typed through. False when the person cancelled.
bool pdoColEditMaskDialog(HWND owner, PZV_COLUMNDRAFT& draft);

// Begins with the draft's style. One that the catalogue has by its name is updated, any other one is added
// under the name that the person gives it. Answers the name once it is saved.
std::optional<std::string> pdxColEditStyleDialog(HWND owner, const PZV_COLUMNDRAFT& draft);

// ---- Only hosts call these. The caption is that of messages ----
// A style of the catalogue, or with another name a new one, for columns of any object. Answers as above.
std::optional<std::string> pdxColEditStyleDialog(HWND owner, const std::string& caption,
                                                 const std::string& name = {});

struct PZV_MASKNAME {
    bool isEditable = false;
    // False, after the person was told why, for one that can't be used.
    std::function<bool(const std::string& name)> isAccepted{};
};
// For a mask that the host keeps under a name, for columns of any type. False, and the style as it was, when
// the person cancelled.
bool pdoColEditMaskDialog(HWND owner, const std::string& caption, PZV_EDITSTYLE& style,
                          const PZV_MASKNAME& name);
