// Printers, what they offer, and documents on them.
#pragma once

#include <string>
#include <vector>

#include "win32/types.h"

constexpr int DMORIENT_PORTRAIT = 1;
constexpr int DMORIENT_LANDSCAPE = 2;
constexpr int DMDUP_SIMPLEX = 1;
constexpr int DMDUP_VERTICAL = 2;    // turned like the pages of a book
constexpr int DMDUP_HORIZONTAL = 3;  // like those of a pad

// How to print. What is 0 is left to the printer.
struct DEVMODE {
    // A printer's name, or a path that ends in ".pdf"; empty for the default printer. Where none is
    // installed, that is a PDF file.
    std::string dmDeviceName;
    int dmOrientation = 0;
    int dmPaperSize = 0;      // a DMPAPER code, as stored objects name papers
    int dmDefaultSource = 0;  // a code of GetPrinterSources
    int dmPrintQuality = 0;   // dots per inch
    int dmDuplex = 0;
    int dmCopies = 1;
    bool dmCollate = true;
    int dmPdfMargin = 0;  // thousandths of an inch; the paper of a printer has edges of its own
};

// ---- What there is ----
std::vector<std::string> GetPrinters();
std::string GetDefaultPrinter();  // empty when none is installed
struct PRINTERCHOICE {
    int code = 0;
    std::string name;
};
// An empty name stands for the default printer, here as well.
std::vector<PRINTERCHOICE> GetPrinterPapers(std::string_view printer);
int GetUsualPaper();           // where nobody has chosen one
SIZE GetPaperSize(int paper);  // upright, in thousandths of an inch; empty for an unknown code
std::vector<PRINTERCHOICE> GetPrinterSources(std::string_view printer);
bool CanPrintBothSides(std::string_view printer);

// ---- Printing ----
// Null for a printer that isn't there.
HDC CreatePrinterDC(const DEVMODE& settings);
HDC CreatePrinterDC(std::string_view printer);
struct DOCINFO {
    std::string lpszDocName;
    // A file instead of the paper. A PDF without one asks the person for it, under that title.
    std::string lpszOutput = {};
    std::string title = "Print to File";
};
// Positive on success, negative on failure; never 0.
int StartDoc(HDC dc, const DOCINFO& document);
int StartPage(HDC dc);
int EndPage(HDC dc);
int EndDoc(HDC dc);
int AbortDoc(HDC dc);
