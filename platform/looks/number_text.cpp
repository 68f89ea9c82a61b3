#include "looks/number_text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

#include "ascii/ascii.h"
#include "win32/text_width.h"

namespace looks {

namespace {

constexpr int kMostDigits = 14;  // that show of a rounded number
constexpr char kDigits[] = "0123456789";

// The fewest digits to which the number may be rounded; 0: to none. Its exponent says how large it is:
// "-9.855e-09" for "-9.85536563672972e-09". Without one its fraction may lose digits where it has as many as
// only a calculation gives, and nobody asks for: "5.54" for "5.53954802259887".
int LeastDigits(std::string_view number, std::size_t point) {
    constexpr int kLeast = 3;
    const std::size_t behind = number.find_first_not_of(kDigits, point + 1);
    if (behind != number.npos) return number[behind] == 'e' ? kLeast : 0;
    constexpr int kCalculated = 13, kBehindPoint = 5;
    const std::size_t first = std::min(number.find_first_of("123456789"), number.size());
    const auto digits = std::ranges::count_if(number.substr(first), ascii::isDigit);
    const std::size_t whole = point - number.starts_with('-');
    const bool isCalculated = digits >= kCalculated && number.size() - point > kBehindPoint;
    return isCalculated ? std::max(kLeast, static_cast<int>(whole) + 1) : 0;
}

// Empty where it has no room.
std::string Rounded(HDC dc, std::string number, int width) {
    const std::size_t point = number.find_first_not_of(kDigits, number.starts_with('-'));
    const bool hasFraction = point != std::string::npos && (number[point] == '.' || number[point] == ',');
    const int least = hasFraction ? LeastDigits(number, point) : 0;
    if (!least) return "";
    const char decimalPoint = std::exchange(number[point], '.');
    const char* const end = number.data() + number.size();
    double value = 0;
    if (std::from_chars(number.data(), end, value).ptr != end) return "";
    for (int digits = kMostDigits; digits >= least; --digits) {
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
