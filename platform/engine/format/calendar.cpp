#include "engine/format/calendar.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <ctime>

namespace zve {
namespace {

bool isLeapYear(int year) {
    return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
}

}  // namespace

int daysInMonth(int year, int month) {
    constexpr std::array kDays = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return month == 2 && isLeapYear(year) ? 29 : kDays[static_cast<std::size_t>(month - 1)];
}

bool isValid(const Date& date) {
    return date.year >= 1 && date.year <= 9999 && date.month >= 1 && date.month <= 12 && date.day >= 1 &&
           date.day <= daysInMonth(date.year, date.month);
}

DateTimeError makeDate(int year, int month, int day, Date& date) {
    if (month < 1 || month > 12) return DateTimeError::Month;
    if (year < 1 || year > 9999) return DateTimeError::Year;
    if (day < 1 || day > daysInMonth(year, month)) return DateTimeError::Day;
    date = {static_cast<std::int16_t>(year), static_cast<std::uint8_t>(month),
            static_cast<std::uint8_t>(day)};
    return DateTimeError::None;
}

DateTimeError makeTime(int hour, int minute, int second, std::int32_t microsecond, Time& time) {
    if (hour < 0 || hour > 23) return DateTimeError::Hour;
    if (minute < 0 || minute > 59) return DateTimeError::Minute;
    if (second < 0 || second > 59) return DateTimeError::Second;
    time = {static_cast<std::int16_t>(hour), static_cast<std::int8_t>(minute),
            static_cast<std::int8_t>(second), microsecond};
    return DateTimeError::None;
}

long dayNumber(const Date& date) {
    const std::chrono::year_month_day given{std::chrono::year(date.year), std::chrono::month(date.month),
                                            std::chrono::day(date.day)};
    const std::chrono::year_month_day start{std::chrono::year(1), std::chrono::month(1), std::chrono::day(1)};
    return (std::chrono::sys_days(given) - std::chrono::sys_days(start)).count();
}

std::optional<Date> dateFromDayNumber(long number) {
    static const long last = dayNumber({9999, 12, 31});
    if (number < 0 || number > last) return std::nullopt;
    const std::chrono::year_month_day start{std::chrono::year(1), std::chrono::month(1), std::chrono::day(1)};
    const std::chrono::year_month_day found(std::chrono::sys_days(start) + std::chrono::days(number));
    return Date{static_cast<std::int16_t>(static_cast<int>(found.year())),
                static_cast<std::uint8_t>(static_cast<unsigned>(found.month())),
                static_cast<std::uint8_t>(static_cast<unsigned>(found.day()))};
}

int dayOfWeek(const Date& date) {
    return static_cast<int>((dayNumber(date) + 1) % 7) + 1;  // 1 January of year 1 was a Monday
}

int dayOfYear(const Date& date) {
    return static_cast<int>(dayNumber(date) - dayNumber({date.year, 1, 1})) + 1;
}

DateTime currentDateTime() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return {{static_cast<std::int16_t>(local.tm_year + 1900), static_cast<std::uint8_t>(local.tm_mon + 1),
             static_cast<std::uint8_t>(local.tm_mday)},
            {static_cast<std::int16_t>(local.tm_hour), static_cast<std::int8_t>(local.tm_min),
             static_cast<std::int8_t>(std::min(local.tm_sec, 59)), 0}};
}

}  // namespace zve
