// The toolbars above the documents, which show the commands that the document in front lists.
#pragma once

#include "host/frame/program.h"

namespace host {

HWND CreateToolbars(HWND frame);
int ToolbarsHeight(int width);
// Null for none.
void ShowToolbarsOf(const DocumentPointer& document);
// Shows the toolbars anew soon, and once for all that happens until then.
void ScheduleToolbarRefresh();

}  // namespace host
