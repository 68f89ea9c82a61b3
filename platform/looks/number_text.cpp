#include "looks/number_text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

#include "ascii/ascii.h"
#include "win32/text_width.h"

namespace looks {

namespace {

// Its exponent says how large it is: "-9.855e-09" for "-9.85536563672972e-09". Empty where that has no room,
// and for any other number.
std::string Rounded(HDC dc, std::string number, int width) {
    const std::size_t point = number.find_first_not_of("-0123456789"), exponent = number.find('e');
    if (exponent == std::string::npos || point == exponent) return "";
    const char decimalPoint = std::exchange(number[point], '.');
    const char* const end = number.data() + number.size();
    double value = 0;
    if (std::from_chars(number.data(), end, value).ptr != end) return "";
    constexpr int kMostDigits = 14, kLeastDigits = 3;
    for (int digits = kMostDigits; digits >= kLeastDigits; --digits) {
        std::array<char, 32> buffer{};
        std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::general,
                      digits);
        std::ranges::replace(buffer, '.', decimalPoint);
        if (GetTextExtent(dc, buffer.data()).cx <= width) return buffer.data();
    }
    return "";
}

}  // namespace

bool FitsWithCloserDigits(HDC dc, std::string_view text, int width) {
    constexpr double kMost = 1.1;  // of its place: closer digits would touch each other
    constexpr double kGap = 1;     // is free beside the last one
    return GetTextExtent(dc, text).cx <= std::max(kMost * width, width + kGap);
}

bool EndsInDigit(std::string_view text) {
    return !text.empty() && ascii::isDigit(text.back());
}

std::string NumberWithin(HDC dc, const std::string& number, int width) {
    if (FitsWithCloserDigits(dc, number, width)) return number;
    if (std::string rounded = Rounded(dc, number, width); !rounded.empty()) return rounded;
    const int signs = std::max(static_cast<int>(width / std::max(GetTextWidth(dc, "#"), 1.0)), 1);
    return std::string(static_cast<std::size_t>(signs), '#');
}

}  // namespace looks
