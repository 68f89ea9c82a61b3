#pragma once
// A display format for dates and times, such as "dd.mm.yyyy hh:mm".

#include <string>
#include <string_view>
#include <vector>

#include "engine/format/value.h"

namespace zve {

class DatePicture {
  public:
    explicit DatePicture(std::string_view text);
    std::string show(const DateTime& value) const;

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
};

}  // namespace zve
