#include "painter/object/measures.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <limits>

#include "engine/format/display_format.h"
#include "engine/format/value.h"
#include "engine/format/written_value.h"
#include "win32/system.h"

namespace {

bool HasThousandths(int units) {
    return units == PZV_THOUSANDTHINCH || units == PZV_THOUSANDTHCENTIMETRE;
}

// The user's profile may name another sign than the country has.
std::string WithSignOfCountry(std::string_view text) {
    std::string typed(text);
    const std::string sign = pzvDecimalSign();
    const std::string own(1, zve::formatSettings().decimalPoint);
    const std::size_t place = sign == own ? typed.npos : typed.find(sign);
    if (place != typed.npos) typed.replace(place, sign.size(), own);
    return typed;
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
    double value =
        zve::toDouble(zve::numberFromPlainText(zve::storedNumber(WithSignOfCountry(text)))).value_or(0);
    // What multiplying leaves behind the last digit doesn't count: 1.29996 is 1300 thousandths, 1.2999 is
    // 1299.
    if (HasThousandths(units)) value = std::round(value * 10000) / 10;
    return static_cast<int>(std::clamp(value, -kLargest, kLargest));
}
