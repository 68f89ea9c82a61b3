// What the control of a changed design takes over from the one that showed the design before.
#pragma once

#include "views/preview/running.h"

namespace preview {

void KeepLook(const PZVT_RUNWINDOW& run, HWND former);  // and what the person answered there
void KeepRows(PZVT_RUNWINDOW& run, HWND former, bool areArranged, bool hasOtherReports);
void KeepPlace(const PZVT_RUNWINDOW& run, HWND former);
// As the design says, and the person reads what of it can't be done.
void ArrangeRows(const PZVT_RUNWINDOW& run);

}  // namespace preview
