// How a format such as "dd.mm.yyyy hh:mm" shows a date or a time, and reads back what it has shown.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/format/calendar.h"
#include "engine/format/date_names.h"

namespace zve {

class DatePicture {
  public:
    explicit DatePicture(std::string_view text);
    std::string show(const DateTime& value) const;  // with the names of the user's country
    std::string show(const DateTime& value, const DateNames& names) const;

    // Reads what was shown with the names of the user's country. Blanks, seconds, the day of the week and the
    // last signs may be missing. Unspecified: the text doesn't look like the picture.
    DateTimeError read(std::string_view text, DateTimeKind kind, DateTime& result) const;
    // For a time that belongs to no day, and a day that has no time.
    DatePicture without(DateTimeKind kind) const;

    enum class Field { Literal, Day, Month, Year, DayOfYear, Hour, Minute, Second, Fraction, Half };
    struct Token {
        Field field;
        std::size_t length;
        std::string text;
    };
    const std::vector<Token>& tokens() const { return tokens_; }

  private:
    void markMinutes();

    std::vector<Token> tokens_;
    bool twelveHours_ = false;
    bool hasDay_ = false;  // as a number
};

const DatePicture& readPicture(const std::string& text);  // the last ones are kept ready

}  // namespace zve
