// How people write into a cell: over all that it holds, by the keyboard or out of the clipboard.
#pragma once

#include "control/control.h"
#include "round.h"
#include "win32/system.h"
#include "win32/testing.h"

inline void writeOver(HWND grid, long row, int column, const string& text, bool pastes) {
    SetFocus(grid);
    zveSetCurrentCell(grid, row, column);
    KeyPress('A', MK_CONTROL);
    if (!pastes) return TypeText(text);
    OpenClipboard(grid);
    EmptyClipboard();
    SetClipboardData(CF_TEXT, text);
    CloseClipboard();
    KeyPress('V', MK_CONTROL);
}
