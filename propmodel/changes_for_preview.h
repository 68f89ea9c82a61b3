// What a running preview is told of a change.
#pragma once

#include <string>

#include "painter/editing/edit.h"

// The assignments that make the same change in the preview by zveModify; empty when it has to be made anew.
std::string pzvAssignmentsOf(const PZV_PAINTER& painter, const PZV_EDIT& edit);
