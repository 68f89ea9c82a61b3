// What months, days and the halves of a day are called: in English, until the user's country gives its own
// (runtime/formats/locale_formats.h).
#pragma once

#include <array>
#include <string>

namespace zve {

struct DateNames {
    using Months = std::array<std::string, 12>;
    using Days = std::array<std::string, 7>;  // from Sunday on

    Months months = {"January", "February", "March",     "April",   "May",      "June",
                     "July",    "August",   "September", "October", "November", "December"};
    Months shortMonths = {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    Months monthsAlone = months;  // without a day beside them, which some languages tell apart
    Days days = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    Days shortDays = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    std::array<std::string, 2> halves;  // empty: as the picture writes them
};

// What masks and expressions call them in every country.
inline const DateNames kEnglishNames;

}  // namespace zve
