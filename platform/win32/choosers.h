// Dialogs in which the person picks a file, a colour or a printer. Each answers false when it was cancelled
// and leaves the record as it was.
#pragma once

#include <string>

#include "win32/printing.h"
#include "win32/types.h"

constexpr DWORD OFN_OVERWRITEPROMPT = 0x0002;
constexpr DWORD OFN_FILEMUSTEXIST = 0x1000;
struct OPENFILENAME {
    HWND hwndOwner = nullptr;
    // Names and patterns in turn, each ended by a tab: "Source File (*.srz)\t*.srz\t".
    std::string lpstrFilter;
    std::string lpstrTitle;
    // In: the file proposed, with or without its folder; out: the path chosen.
    std::string lpstrFile;
    std::string lpstrInitialDir;
    // Saving: for a name without an extension when the filter chosen has none to give.
    std::string lpstrDefExt;
    unsigned helpTopic = 0;  // 0: the dialog has no Help button
    DWORD Flags = 0;
};
bool GetOpenFileName(OPENFILENAME* request);
bool GetSaveFileName(OPENFILENAME* request);

// The person's own colours that the colour dialog offers and changes.
constexpr int CUSTOM_COLOR_COUNT = 16;
struct CHOOSECOLOR {
    COLORREF rgbResult = 0;  // in: the colour shown first; out: the choice
    COLORREF lpCustColors[CUSTOM_COLOR_COUNT] = {};
};
bool ChooseColor(HWND owner, CHOOSECOLOR* request);

// The printer, its paper, source and orientation, and the copies.
bool ChoosePrinter(HWND owner, DEVMODE* settings);
