// How one print is to be. The control keeps nothing of it for the next.
#pragma once

#include <string>

#include "win32/win32.h"

namespace control {

struct PrintOrder {
    static constexpr int kMostCopies = 999;

    DEVMODE printer;        // with the paper and the copies
    std::string title{};    // of its pages: the control says it
    std::string file;       // empty: the printer prints
    std::string pageRange;  // "2,5,8-10"; empty: all
    enum Include { All, Even, Odd } include = All;
};

}  // namespace control

// Answers like ZVEM_PRINT, which prints as the object says.
long zvePrint(HWND control, const control::PrintOrder& order);
std::string zveProposedFile(HWND control);  // without its ending
