#include "engine/format/moment_parts.h"

#include <cstdlib>
#include <string>

#include "engine/format/date_reading.h"

namespace zve {

int numberIn(DatePicture::Field field, std::string_view digits) {
    constexpr std::size_t kMicroseconds = 6;
    std::string text(digits);
    if (field == DatePicture::Field::Fraction) text.resize(kMicroseconds, '0');
    const int number = std::atoi(text.c_str());
    return field == DatePicture::Field::Year ? fullYear(number, digits.size()) : number;
}

DateTimeError MomentParts::makeDate(Date& date) const {
    const auto& [literal, day, month, year, dayInYear, hour, minute, second, microsecond, half] = parts_;
    return zve::makeDate(year.value_or(date.year), month.value_or(date.month), day.value_or(date.day), date);
}

DateTimeError MomentParts::makeTime(Time& time) const {
    const auto& [literal, day, month, year, dayInYear, hour, minute, second, microsecond, half] = parts_;
    int hourOfDay = hour.value_or(time.hour);
    if (half && (hourOfDay < 1 || hourOfDay > 12)) return DateTimeError::Hour;
    if (half) hourOfDay = hourOfDay % 12 + *half * 12;
    return zve::makeTime(hourOfDay, minute.value_or(time.minute), second.value_or(time.second),
                         microsecond ? *microsecond : time.microsecond, time);
}

}  // namespace zve
