// Lengths as a person reads and types them, in the object's units (see kxDrawSetUnits).
#pragma once

#include <string>
#include <string_view>

constexpr int PZV_THOUSANDTHINCH = 2;
constexpr int PZV_THOUSANDTHCENTIMETRE = 3;

// Inches and centimetres with three decimals, other units as whole numbers.
std::string pzvFormatThousandths(int value, int units);
// Reads such a text; 0 for what is no number.
int pzvReadThousandths(std::string_view text, int units);
std::string pzvDecimalSign();
