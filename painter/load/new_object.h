// New objects on a painter's surface, unsaved.
#pragma once

#include "generate/new_object.h"
#include "painter/object/painter.h"

// Shows what was generated. What it still lacks, or its rows, follow when the caller is back. False, with the
// old object still there, when the engine refuses it.
bool pzvInstallNewObject(PZV_PAINTER& painter, const PZV_WIZARDREQUEST& request);
// Whether its rows are to show at once.
bool pzvPreviewOnNew(const PZV_PAINTER& painter);

// ---- Only hosts call these ----
// Both generate a new object and show it. False when the person cancelled or was told why.
bool pzvCreateNewObjectFromSQL(PZV_PAINTER& painter, const std::string& select, PZV_NEWSTYLE kind);
bool pzvCreateNewObjectFromDescription(PZV_PAINTER& painter, const std::vector<ZVE_NEWCOLUMN>& columns,
                                       PZV_NEWSTYLE kind);
