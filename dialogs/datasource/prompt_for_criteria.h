// The columns for which a person is asked before each retrieval.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "win32/win32.h"

// The numbers of its controls.
namespace prompt_for_criteria {
enum Id { kColumns = 110, kHelp };
}  // namespace prompt_for_criteria

// Not one that the SELECT only computes. In a design the name is the database's, else the column's own.
bool pzvIsCriteriaColumn(std::string_view name);

struct PZV_PROMPTCOLUMN {
    int number = 0;
    std::string name;
    bool isPrompted = false;
    bool operator==(const PZV_PROMPTCOLUMN&) const = default;
};
// False, and nothing changed, when the person cancelled.
bool pzvPromptColumnsDialog(HWND owner, std::vector<PZV_PROMPTCOLUMN>& columns);

// ---- Only hosts call this ----
// The same for the object that a control runs, which is changed at once.
bool pzvRetrievalCriteriaDialog(HWND owner, HWND control);
