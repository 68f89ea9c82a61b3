// What a nested report is given for the arguments that it takes: an expression for each, worked out for every
// row.
#pragma once

#include "dialogs/form/page.h"
#include "painter/object/painter.h"

// The numbers of its controls.
namespace nested_arguments {
enum Id { kRows = 111 };
}  // namespace nested_arguments

// Whether the argument takes results of an expression; both are types as their records name them.
bool pzvFitsArgument(int result, int argument);

// ---- Only hosts call this ----

struct PZV_NARGPAGE {
    const PZV_PAINTER* painter = nullptr;  // of the object that shows the report
    PZV_CONTROLID report = 0;
    PZV_ARGLIST arguments{};
    std::vector<std::string> expressions{};  // as many, or none
    forms::Grid::Value rows{};               // as the page shows them
};
constexpr unsigned PZV_NARGPAGEID = 3454;
std::intptr_t PZV_PSXnargsDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
