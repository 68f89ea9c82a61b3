// How an object is printed: the page "Print Specifications".
#pragma once

#include "dialogs/form/page.h"
#include "engine/iterator/iterator.h"

// The numbers of its controls.
namespace print_options {
enum Id {
    kName = 110,
    kMargins,
    kLeft = 115,
    kTop,
    kRight,
    kBottom,
    kOrientation,
    kSize,
    kSource,
    kPrompt,
    kAcross = 124,
    kWidth,
    kUnit,
    kPrint = 130,
    kPreview,
};
}  // namespace print_options

struct PZV_PRINTSPEC : ZVE_PRINTSETTINGS {
    int layoutWidth = 0;              // what a newspaper column is wide when nobody says so
    bool hasNewspaperColumns = true;  // labels have columns of their own
};

constexpr unsigned PZV_PRINTPAGE = 3432;
std::intptr_t PZV_PSXpspecDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
