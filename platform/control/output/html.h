// A report as an HTML page: a table whose rows are the lines of the bands.
#pragma once

#include "control/output/rows_format.h"

namespace control {

// False: the work was ended.
bool WriteHtml(Report& report, const std::string& title, std::string& out, const GoesOn& goesOn);

}  // namespace control
