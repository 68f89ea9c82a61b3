// A report as an HTML page: a table whose rows are the lines of the bands.
#pragma once

#include <iosfwd>

#include "control/report.h"

namespace control {

void WriteHtml(std::ostream& out, Report& report, HDC dc);

}  // namespace control
