// Which country's way a file writes its numbers and dates in. All of it is read in that one way.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/format/value.h"

namespace control {

class FileCountry {
  public:
    explicit FileCountry(char separator) : separator_(separator) {}

    static bool matters(zve::Type type);
    void hear(std::string_view text, zve::Type type);
    // Null: no value, written so.
    zve::Value read(std::string_view text, zve::Type type) const;

  private:
    char decimalPoint() const;
    std::size_t dateOrder() const;

    char separator_;                // between the cells
    long points_ = 0, commas_ = 0;  // that can only begin a fraction
    bool hasComma_ = false;
    std::array<long, 3> misses_{};  // of each order of day and month
};

}  // namespace control
