// How office workbooks write down what their cells hold.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/format/value.h"

namespace control {

std::string NameOfCell(std::size_t column, long row);  // "C5" is in the third column

// The day from which they count; some programs begin with 1904.
constexpr zve::Date kWorkbookBegins{1899, 12, 30}, kOtherWorkbooksBegin{1904, 1, 1};

// Moments are days. Nothing before a leap day of 1900 that never was, and where the number would be another
// moment.
std::optional<double> WorkbookDays(const zve::Value& value);
// Nothing when no calendar has it.
std::optional<zve::DateTime> MomentOfWorkbook(double days, const zve::Date& begins);

// As which kind of moment a format shows numbers; none for other formats. Some are known by number alone.
zve::Type ShownByFormat(std::string_view code);
zve::Type ShownByFormat(int number);
// "00012" is a code that such a format writes with all its digits.
bool ShowsLeadingZeros(std::string_view code);

// Characters that XML doesn't have are written as "_x0001_", and so is what only looks like one.
std::string WorkbookText(std::string_view content);
std::string TextOfWorkbook(std::string_view written);

}  // namespace control
