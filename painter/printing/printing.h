// Printing a design: the layout as it stands on the surface, and behind it the design in words.
#pragma once

#include "painter/object/painter.h"

// Prints the design on the default printer, while a dialog lets the person cancel. Tells why when it can't be
// printed.
void pzvPrintDefinition(PZV_PAINTER& painter);

// Prints the design's pages in a document that the caller has begun. False when it was stopped early: also by
// the end of the abort dialog, if there is one.
bool pzvPrintObjectPages(PZV_PAINTER& painter, HDC printer, HWND abortDialog);
