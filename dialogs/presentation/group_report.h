// How a new object shows its rows in groups: a sheet for the groups and the title of its pages. Both end up
// in the style text that the engine lays the object out by.
#pragma once

#include "dialogs/presentation/sort_and_group.h"

// The numbers of its controls.
namespace group_report {
enum Id { kTitle = 112 };
}  // namespace group_report

struct PZV_TITLEPAGE {
    std::string title;
};
constexpr unsigned PZV_TITLEPAGEID = 3448;
std::intptr_t PZV_PSXgrptDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// Adds what the person decides to the style text; false when he cancelled.
bool pzvGroupSheet(HWND owner, const std::vector<std::string>& columns, const std::string& title,
                   std::string& styleText);

// What one page holds, for a sheet that a host builds.
bool pzvInvokeGroupReportUpdate(const PZV_GROUPPAGE& page, std::string& styleText);
bool pzvInvokeGroupTitleUpdate(const PZV_TITLEPAGE& page, std::string& styleText);
