// How office workbooks write the formats of cells.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/format/value.h"

namespace control {

// The one in which values look there as in the display format. Names of months are the reader's.
std::string WorkbookFormat(std::string_view format, zve::Type type);

// A number without a fraction shows no point in "0.##", but workbooks show each point that a format has.
struct WholeNumbers {
    std::string format;  // for display, without the point
    int fraction = 0;    // the digits behind it
    int percents = 0;
};
// Nothing where all numbers show the same.
std::optional<WholeNumbers> WholeNumbersIn(std::string_view format);

}  // namespace control
