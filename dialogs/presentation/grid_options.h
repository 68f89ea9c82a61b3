// How the design view helps to place controls, and what a preview does: the page "General" of the painter's
// options.
#pragma once

#include "dialogs/form/page.h"
#include "host/host.h"

// The numbers of its controls.
namespace grid_options {
enum Id { kX = 110, kY, kShow, kSnap, kRuler = 115, kEdges, kRetrieve = 119 };
}  // namespace grid_options

struct PZV_GRIDOPTIONS {
    int x = 8;  // pixels
    int y = 8;
    bool isShown = false;
    bool snaps = false;
    bool rulers = false;
    bool outlines = false;
    bool retrievesOnPreview = true;
    bool retainsRows = true;  // of a preview that is closed; no longer a choice
};

// What the person chose last; else what the record says by itself.
PZV_GRIDOPTIONS pzvReadGridOptions(KX_APPRECORD* app);
void pzvWriteGridOptions(KX_APPRECORD* app, const PZV_GRIDOPTIONS& options);

constexpr unsigned PZV_GRIDPAGE = 3413;
std::intptr_t PZV_PSXgridDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
