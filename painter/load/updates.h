// How the open object's rows are saved, as the person changes it. Each is one undo step.
#pragma once

#include "painter/object/painter.h"

void pzvEditUpdateProperties(PZV_PAINTER& painter);
void pzvEditUpdateProcedures(PZV_PAINTER& painter);

// ---- Only hosts call this ----
// The update properties of the object that a control runs, which is changed at once. The caption is that of
// messages. False when the person cancelled, or there is no database to ask.
bool pzvUpdate(HWND owner, KX_APPRECORD* app, HWND control, const std::string& caption);
