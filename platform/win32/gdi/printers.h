// Which printers there are, with their papers and trays, as Qt and the printing system tell them. The dialog
// in which a person chooses one: choosers/printers.cpp.
#pragma once

#include <QPrinter>
#include <memory>
#include <vector>

#include "win32/printing.h"

#include "win32/printing.h"

namespace win32 {

bool IsPdfFile(std::string_view printer);
// Null when there is no such printer.
std::unique_ptr<QPrinter> OpenPrinter(const DEVMODE& settings);
// Ends a document that its painter has begun: with the end of that Qt hands over what there is.
void LetRefuse(QPrinter& printer);
// Whether the print system has taken the document that just ended, which Qt doesn't tell.
bool WasTaken();
// The trays in what the printing system's `lpoptions -l` tells, "InputSlot/Media Source: *Auto Tray1".
QStringList ReadTrays(const QString& options);
// With the numbers by which objects store them.
std::vector<PRINTERCHOICE> SourcesOf(const QStringList& trays);

// Empty when it was cancelled.
std::string AskForPdfFile(HWND owner, const std::string& proposed,
                          const std::string& title = "Print to File");

}  // namespace win32
