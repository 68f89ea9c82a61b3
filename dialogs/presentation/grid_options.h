// How the design view helps to place controls, and what a preview does: the page "General" of the painter's
// options.
#pragma once

#include "dialogs/form/page.h"

struct PZV_GRIDOPTIONS {
    int x = 8;  // pixels
    int y = 8;
    bool isShown = false;
    bool snaps = false;
    bool rulers = false;
    bool outlines = false;
    bool retrievesOnPreview = true;
};

constexpr unsigned PZV_GRIDPAGE = 3413;
std::intptr_t PZV_PSXgridDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
