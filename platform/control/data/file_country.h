// Which country's way a file writes its numbers and dates in. All of it is read in that one way.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/rows/column.h"

namespace control {

class FileCountry {
  public:
    explicit FileCountry(char separator = '\0') : separator_(separator) {}

    static bool matters(zve::Type type);
    void hear(std::string_view text, const zve::Column& column);
    // Null: no value, written so.
    zve::Value read(std::string_view text, zve::Type type) const;
    // The same as programs write it; what is no value stays as it is.
    std::string plainText(std::string text, zve::Type type) const;
    // How numbers and dates were read that could be two, where nothing in the file tells which.
    std::vector<std::string> guesses() const;

  private:
    struct Signs {
        long points = 0, commas = 0;
        long& of(char sign) { return sign == '.' ? points : commas; }
        char more() const { return points == commas ? '\0' : points > commas ? '.' : ','; }
    };
    bool isOfProgram() const;
    char decimalPoint() const;
    std::size_t dateOrder() const;
    void hearDate(std::string_view text, zve::Type type);

    char separator_;         // between the cells
    Signs certain_;          // that can only begin a fraction
    Signs likely_;           // that do in numbers like "1.250", by what their columns hold
    std::string ambiguous_;  // the first of these
    bool hasComma_ = false, hasWrittenDate_ = false;  // as people write dates
    static constexpr std::size_t kOrders = 3;         // of day and month
    std::array<long, kOrders> misses_{};              // that are no date in it
    struct {
        std::string text;
        std::array<zve::Value, kOrders> meant;
    } date_;  // the first that is another one in another order
};

}  // namespace control
