// Other objects that stand in this one as reports.
#pragma once

#include "painter/object/painter.h"

// Brings the reports that show the saved object in line with it, also in width. Values for arguments that it
// no longer takes in this way are dropped.
void pzvRefreshNestedReports(PZV_PAINTER& painter, const PZV_OPENREQUEST& saved);
