// Which dates and times there are, and how days are counted: leap years, days of the week, days between
// dates. Years run from 1 to 9999.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/format/value.h"

namespace zve {

int daysInMonth(int year, int month);
bool isValid(const Date& date);
constexpr bool isOfDay(const Time& time) {
    return time >= Time() && time.hour < 24;
}

long dayNumber(const Date& date);  // days since 1 January of year 1
std::optional<Date> dateFromDayNumber(long number);
int dayOfWeek(const Date& date);  // 1 Sunday to 7 Saturday
int dayOfYear(const Date& date);

// The microseconds since midnight, or of the whole length.
constexpr std::int64_t microsecondsOf(const Time& time) {
    return ((time.hour * 60 + time.minute) * 60LL + time.second) * 1'000'000 + time.microsecond;
}
constexpr Time timeAfter(std::int64_t microseconds) {
    const std::int64_t seconds = microseconds / 1'000'000;
    return {static_cast<std::int16_t>(seconds / 3600), static_cast<std::int8_t>(seconds / 60 % 60),
            static_cast<std::int8_t>(seconds % 60), static_cast<std::int32_t>(microseconds % 1'000'000)};
}

DateTime currentDateTime();  // in whole seconds, as people count how long something lasts

// Numbered as the messages that tell the user what is wrong.
enum class DateTimeError { None, Day, Month, Second, Minute, Hour, Unspecified, Year };
enum class DateTimeKind { DateTime = 1, Date = 2, Time = 3 };

// The date or time of these numbers, or what is wrong with them.
DateTimeError makeDate(int year, int month, int day, Date& date);
DateTimeError makeTime(int hour, int minute, int second, std::int32_t microsecond, Time& time);

}  // namespace zve
