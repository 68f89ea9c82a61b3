// How the open object's rows are saved, as the person changes it. Each is one undo step.
#pragma once

#include "painter/object/painter.h"

void pzvEditUpdateProperties(PZV_PAINTER& painter);
void pzvEditUpdateProcedures(PZV_PAINTER& painter);
