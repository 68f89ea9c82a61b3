// Dates and times as people type them.
#pragma once

#include <string>
#include <string_view>

#include "engine/format/calendar.h"

namespace zve {

// What a person means who types a year with so many digits.
int fullYear(int year, std::size_t digits);

// "03.04.2024" is the third of April to everybody who writes so, whatever order a picture without points has.
bool isPartedByPoints(std::string_view date, std::string_view picture);
// Where the whole year stands in front, "26-12-05" may be written for it. "5/12/26" never is, but in the
// user's own order.
bool hasOrderOf(std::string_view date, std::string_view picture);
// Of day, month and year in such a date, as "dmy".
std::string orderWithPoints();

// Reads year-month-day, the user's own order of day, month and year, names of months, times with or without
// seconds, fractions and am or pm, and whatever the user's country shows. The parts that the kind leaves out
// keep their defaults. A picture that has a day, a month and a year comes before the user's own order.
DateTimeError parseDateTime(std::string_view text, DateTimeKind kind, DateTime& result,
                            std::string_view picture = {});

}  // namespace zve
