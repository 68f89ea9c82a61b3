// The rows as an XML document, shaped by the object's export template; without one each row is an element
// with the columns' values in it.
#pragma once

#include "control/output/rows_format.h"

namespace control {

// Nothing: `goesOn` ended the work.
std::optional<std::string> WriteXml(Report& report, const GoesOn& goesOn);

}  // namespace control
