// Dates and times as people type them.
#pragma once

#include <string>
#include <string_view>

#include "engine/format/calendar.h"

namespace zve {

// What a person means who types a year with so many digits.
int fullYear(int year, std::size_t digits);

// Reads year-month-day, the user's own order of day, month and year, names of months, times with or without
// seconds, fractions and am or pm, and whatever the user's country shows. The parts that the kind leaves out
// keep their defaults. A picture that has a day, a month and a year comes before the user's own order.
DateTimeError parseDateTime(std::string_view text, DateTimeKind kind, DateTime& result,
                            std::string_view picture = {});

}  // namespace zve
