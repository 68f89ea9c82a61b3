// Dialogs in which the person puts a list together out of what the object offers: what its rows are sorted
// by, what they are grouped by, and which controls don't repeat a value.
#pragma once

#include "dialogs/form/page.h"
#include "painter/object/painter.h"

// Each answers false, with the list as it was, when the person cancelled.

// Keys of the object's rows, or of the group with that number.
bool pzvSortColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<ZVE_SORTKEY>& keys,
                          int group = 0);
bool pzvGroupColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<std::string>& by);
// What an OLE object gets to show, and what that is grouped by: expressions, separated by commas.
enum class PZV_OLEDATALIST { GROUPBY, TARGET };
bool pzvOleDataListDialog(const PZV_PAINTER& painter, HWND owner, PZV_OLEDATALIST which, std::string& list);
bool pzvSparseDialog(HWND owner, const std::vector<std::string>& offered, std::vector<std::string>& names);

// ---- The same as pages ----

struct PZV_GROUPPAGE {
    const PZV_PAINTER* painter = nullptr;  // null: the group is a new object's
    std::vector<std::string> columns{};    // that the new object has; each counts by its name
    int group = 0;                         // of the painter, from 1; 0 for one that is to be made
    std::vector<std::string> by{};
    bool newPage = false;
    bool resetsPageCount = false;
};
constexpr unsigned PZV_GROUPPAGEID = 3469;
std::intptr_t PZV_PSXgrpDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// ---- Only hosts call this ----

struct PZV_SORTPAGE {
    const PZV_PAINTER* painter = nullptr;
    int group = 0;  // as for pzvSortColumnsDialog
    std::vector<ZVE_SORTKEY> keys{};
};
constexpr unsigned PZV_SORTPAGEID = 3468;
std::intptr_t PZV_PSXsortgDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
