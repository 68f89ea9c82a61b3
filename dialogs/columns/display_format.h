// How a column's values are shown: the kinds of values that have formats, and the page on which one is
// chosen.
#pragma once

#include "dialogs/columns/column_sheet.h"
#include "runtime/formats/value_formats.h"

// The column types are the engine's.
KX_FORMATKIND pzvFormatKindOf(int columnType);
std::string pzvTypeName(int columnType);

struct PZV_FORMATPAGE {
    PZV_COLUMNDRAFT* draft = nullptr;
    std::string format{};
    std::string before{};  // the draft's, when the page was shown last
    std::string sample{};
    int kind = 0;        // KXFK_…
    int listedKind = 0;  // whose formats the list has; an expression's result can become another one
};
constexpr unsigned PZV_FORMATPAGEID = 3418;
std::intptr_t PZV_PSXfmtdDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// For the host, which asks for a format of any kind of value and sends the answer to the painter as it is:
// "n,0%", a letter for the kind and the format. Nothing when cancelled.
std::optional<std::string> shFormatDlg(HWND owner, const std::string& format = {});
