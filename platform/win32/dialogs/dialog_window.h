// A dialog's window: its procedure, its keys and its modal run.
#pragma once

#include <memory>

#include "win32/dialogs.h"

namespace win32 {

class DialogLayout;

// The class of all dialogs. The session calls it once.
void RegisterDialogs();

struct ModalRun {
    bool ended = false;
    std::intptr_t result = 0;
};

struct Dialog {
    DialogLayout* layout = nullptr;
    // Null until WM_INITDIALOG: a page that was never shown hears nothing.
    DLGPROC procedure = nullptr;
    std::shared_ptr<ModalRun> run;
    int depth = 0;
};
// Null for a window that is no dialog.
Dialog* FindDialog(HWND window);

// The window with its controls, hidden and without a procedure yet.
HWND BuildDialog(HINSTANCE module, const DialogTemplate& dialogTemplate, HWND owner, DWORD style);
// Sends WM_INITDIALOG and puts the focus where the procedure wants it.
void InitDialog(HWND window, DLGPROC procedure, LPARAM parameter);

}  // namespace win32
