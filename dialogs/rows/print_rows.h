// How a running object is to be printed this time.
#pragma once

#include <string>

#include "win32/printing.h"

// The numbers of its controls.
namespace print_rows {
enum Id {
    kPrinterName = 110,
    kCopies,
    kAllPages,
    kCurrentPage,
    kSomePages,
    kPages,
    kInclude,
    kPrinter,
    kHelp,
    kToFile,
    kCollate
};
}  // namespace print_rows

struct PZVT_PRINTREQUEST {
    enum Range { All, Current, Pages };
    enum Include { Every, Even, Odd };

    DEVMODE printer;  // with the paper
    int copies = 1;
    bool collate = true;
    int range = All;
    std::string pages;  // "2,5,8-10"
    int include = Every;
    bool toFile = false;
    bool showsPages = false;  // only then is there a current one
};

// False when the person cancelled.
bool pzvtPrintDialog(HWND owner, PZVT_PRINTREQUEST& request);
// The file to print to; empty when the person cancelled.
std::string pzvtPrintToFileName(HWND owner, const std::string& proposed);
