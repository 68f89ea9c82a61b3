// How a format such as "#,##0.00" or "(###) ###-####" shows a number: its digits, percent and exponent.
// Signs, colours and what shows for zero or null are decided in display_format.cpp.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/format/value.h"

namespace zve {

class NumberPicture {
  public:
    explicit NumberPicture(std::string_view text);

    bool hasDigits() const { return wholeSlots_ + fractionSlots_ > 0; }
    // The value as it will be shown: percent applied and rounded to the picture's digits, or to some more.
    Value scaled(const Value& value, int moreDigits = 0) const;
    std::string show(const Value& scaledValue) const;  // without a sign
    // Whether decimals seem to be meant behind a comma, which parts thousands here.
    bool hasDecimalComma() const;

  private:
    struct Token {
        enum class Kind { Literal, Whole, Point, Fraction, Exponent } kind;
        std::string text;       // a literal
        bool required = false;  // "0" rather than "#"
    };
    void appendWhole(std::string& result, std::string_view digits) const;

    std::vector<Token> tokens_;
    int wholeSlots_ = 0;
    int fractionSlots_ = 0;
    int requiredFraction_ = 0;  // as far as "0" goes there
    int percents_ = 0;
    bool grouped_ = false;
    int slotsBehindComma_ = 0;
    bool hasCommaBehindPoint_ = false;
    bool exponentSign_ = false;
    std::size_t exponentDigits_ = 0;
};

bool startsExponent(std::string_view text);  // what stands behind an "E"

}  // namespace zve
