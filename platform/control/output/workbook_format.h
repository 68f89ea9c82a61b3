// How office workbooks write the formats of cells.
#pragma once

#include <string>
#include <string_view>

#include "engine/format/value.h"

namespace control {

// The one in which values look there as in the display format. Names of months are the reader's.
std::string WorkbookFormat(std::string_view format, zve::Type type);

}  // namespace control
