#include "painter/object/measures.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>

#include "engine/format/value.h"
#include "engine/format/written_value.h"
#include "win32/system.h"

namespace {

bool HasThousandths(int units) {
    return units == PZV_THOUSANDTHINCH || units == PZV_THOUSANDTHCENTIMETRE;
}

bool BeginsWithThousand(std::string_view text) {
    constexpr std::size_t kDigits = 3;
    return std::min(text.find_first_not_of("0123456789"), text.size()) == kDigits;
}

// As programs write numbers.
std::string PlainNumber(std::string_view text) {
    const std::string decimal = pzvDecimalSign();
    const std::string thousands = GetProfileString("intl", "sThousand", ",");
    const bool isParted = !thousands.empty() && zve::hasThousands(text, thousands);
    std::string plain;
    while (!text.empty()) {
        if (text.starts_with(decimal)) {
            plain += '.';
            text.remove_prefix(decimal.size());
        } else if (!thousands.empty() && text.starts_with(thousands)) {
            text.remove_prefix(thousands.size());
            // Who writes "1,5" or "1.5" means the same in every country.
            if (!isParted || !BeginsWithThousand(text)) plain += '.';
        } else {
            if (text[0] != ' ') plain += text[0];
            text.remove_prefix(1);
        }
    }
    return plain;
}

}  // namespace

std::string pzvDecimalSign() {
    const std::string sign = GetProfileString("intl", "sDecimal", ".");
    return sign.empty() ? "." : sign;
}

std::string pzvFormatThousandths(int value, int units) {
    if (!HasThousandths(units)) return std::to_string(value);
    const std::int64_t size = std::abs(std::int64_t{value});
    const std::string fraction = std::to_string(1000 + size % 1000).substr(1);
    return (value < 0 ? "-" : "") + std::to_string(size / 1000) + pzvDecimalSign() + fraction;
}

int pzvReadThousandths(std::string_view text, int units) {
    constexpr double kLargest = std::numeric_limits<int>::max();
    double value = zve::toDouble(zve::numberFromPlainText(PlainNumber(text))).value_or(0);
    // What multiplying leaves behind the last digit doesn't count: 1.29996 is 1300 thousandths, 1.2999 is
    // 1299.
    if (HasThousandths(units)) value = std::round(value * 10000) / 10;
    return static_cast<int>(std::clamp(value, -kLargest, kLargest));
}
