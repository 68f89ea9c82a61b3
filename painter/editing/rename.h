// Names that expressions use.
#pragma once

#include <string>

#include "painter/object/painter.h"

// Lets all expressions of the design follow a control or column that has another name now. To be called
// within the edit that renames it.
void pzvRenameReferences(PZV_PAINTER& painter, const std::string& from, const std::string& to);

std::string pzvRenameInExpression(const std::string& expression, const std::string& from,
                                  const std::string& to);
