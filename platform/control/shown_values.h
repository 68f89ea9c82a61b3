// From what people see of a column back to its values.
#pragma once

#include <string_view>
#include <vector>

#include "engine/format/value.h"
#include "win32/types.h"

// What shows as that text by the column's code table or drop-down report; empty: no value does. Several may.
std::vector<zve::Value> zveValuesShownAs(HWND control, int column, std::string_view text);
