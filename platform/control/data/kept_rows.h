// The rows of a report, and the arguments by which they were retrieved, beside the program: within an
// object's source, or in a block that somebody keeps for a while.
#pragma once

#include "control/report.h"

namespace control {

// Puts them into the object, in the place of those it had.
void KeepRows(const Report& report, zve::Object& object);
std::vector<zve::Value> KeptArguments(const ZVE_OBJECT& object);

std::string KeptBlock(const Report& report);
// False, with the rows as they were, when the block is damaged or belongs to an object with other columns.
bool TakeBlock(Report& report, std::string_view block);

}  // namespace control
