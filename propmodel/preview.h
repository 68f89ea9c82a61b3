// What a running preview is told of a change.
#pragma once

#include <string>

#include "painter/editing/edit.h"

// Assignments for zveModify; empty when none can do it and the preview has to be made anew.
std::string pzvAssignmentsOf(const PZV_PAINTER& painter, const PZV_EDIT& edit);
