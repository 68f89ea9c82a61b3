// What a text says of a date and a time, part by part, and the moment that it makes.
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "engine/format/date_picture.h"

namespace zve {

// What a person means by the digits in a part: 26 is a year of this century, and 5 behind the seconds half a
// second.
int numberIn(DatePicture::Field field, std::string_view digits);

class MomentParts {
  public:
    using Field = DatePicture::Field;

    // The halves of the day are 0 and 1.
    std::optional<int>& operator[](Field field) { return parts_[static_cast<std::size_t>(field)]; }

    // Parts that nobody said stay as they are.
    DateTimeError makeDate(Date& date) const;
    DateTimeError makeTime(Time& time) const;

  private:
    std::array<std::optional<int>, static_cast<std::size_t>(Field::Half) + 1> parts_;
};

}  // namespace zve
