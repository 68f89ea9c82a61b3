// Dialogs in which the person puts a list together out of what the object offers: what its rows are sorted
// by, what they are grouped by, and which controls don't repeat a value.
#pragma once

#include "painter/object/painter.h"

// Each answers false, with the list as it was, when the person cancelled.

// Keys of the object's rows, or of the group with that number.
bool pzvSortColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<ZVE_SORTKEY>& keys,
                          int group = 0);
bool pzvGroupColumnsDialog(const PZV_PAINTER& painter, HWND owner, std::vector<std::string>& by);
// Of a new object that shows its rows in groups. A column counts by its name.
struct PZV_GROUPREPORT {
    std::string title;  // of the page
    std::vector<std::string> columns;
    bool newPage = false;
    bool resetsPageCount = false;
};
bool pzvGroupReportDialog(HWND owner, const std::vector<std::string>& offered, PZV_GROUPREPORT& report);
// What an OLE object gets to show, and what that is grouped by: expressions, separated by commas.
enum class PZV_OLEDATALIST { GROUPBY, TARGET };
bool pzvOleDataListDialog(const PZV_PAINTER& painter, HWND owner, PZV_OLEDATALIST which, std::string& list);
bool pzvSparseDialog(HWND owner, const std::vector<std::string>& offered, std::vector<std::string>& names);
