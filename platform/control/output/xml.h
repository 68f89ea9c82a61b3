// The rows as an XML document, shaped by the object's export template; without one each row is an element
// with the columns' values in it.
#pragma once

#include "control/output/rows_format.h"

namespace control {

// False: the work was ended.
bool WriteXml(Report& report, std::string& out, const GoesOn& goesOn);

}  // namespace control
