// What expressions name.
#pragma once

#include <string>

#include "engine/access/rewrite.h"
#include "painter/object/painter.h"

// Lets all expressions of the design follow a control or column that has another name now. To be called
// within the edit that renames it.
void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to);

// Rewrites all expressions of the design. To be called within an edit.
void pzvRewriteExpressions(PZV_PAINTER& painter, const zve::Rewrite& rewrite);
