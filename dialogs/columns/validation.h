// The page on which a column's validation is written: the rule for new values, and what people are told.
#pragma once

#include "dialogs/columns/column_sheet.h"

// The numbers of its controls.
namespace validation {
enum Id { kMessage = 120 };
}  // namespace validation

struct PZV_VALIDATIONPAGE {
    PZV_COLUMNDRAFT* draft = nullptr;
    std::string rule{};
    std::string message{};
};
constexpr unsigned PZV_VALIDATIONPAGEID = 3412;
std::intptr_t PZV_PSXvalDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
