// How office workbooks write down what their cells hold.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/format/value.h"

namespace control {

std::string NameOfCell(std::size_t column, long row);  // "C5" is in the third column

// How they count moments, as days. Some programs begin with 1904, and most keep thousandths of a second.
struct WorkbookClock {
    zve::Date begins{1899, 12, 30};
    std::int64_t finest = 1000;  // in microseconds
    bool hasFalseLeapDay = false;
};
constexpr zve::Date kOtherWorkbooksBegin{1904, 1, 1};
constexpr std::string_view kOwnWorkbooks = "Zevoform";  // who wrote them
// All others have a 29 February 1900, so that the first day before it is 1 January.
constexpr std::string_view kWorkbooksWithoutFalseLeapDay = "Calc";
constexpr WorkbookClock kOwnClock{.finest = 1};

// In a workbook of ours. Nothing before a leap day of 1900 that never was, and where the number would be
// another moment.
std::optional<double> WorkbookDays(const zve::Value& value);
// Nothing when no calendar has it.
std::optional<zve::DateTime> MomentOfWorkbook(double days, const WorkbookClock& clock);

// "26:30:00" for a length of time, which may be longer than a day. Nothing when nobody could count it.
std::optional<std::string> LengthOfWorkbook(double days, const WorkbookClock& clock);

// As which kind of moment a format shows numbers; none for other formats. Some are known by number alone.
struct ShownMoment {
    zve::Type type = zve::Type::None;
    bool isLength = false;  // of time, as 26:30
};
ShownMoment ShownByFormat(std::string_view code);
ShownMoment ShownByFormat(int number);
// "00012" is a code that such a format writes with all its digits.
bool ShowsLeadingZeros(std::string_view code);

// Characters that XML doesn't have are written as "_x0001_", and so is what only looks like one.
std::string WorkbookText(std::string_view content);
std::string TextOfWorkbook(std::string_view written);

}  // namespace control
