// Computed fields that sum, count or average what is selected.
#pragma once

#include <string_view>

#include "painter/object/painter.h"

// Adds fields with the function, as one undo step. They stand below the selected controls, each only once.
// The person is told when there is nothing to reckon with.
void pzvAddAggregateFields(PZV_PAINTER& painter, std::string_view function);
