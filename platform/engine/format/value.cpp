#include "engine/format/value.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

namespace zve {
namespace {

__extension__ typedef __int128 Wide;
constexpr int kMostDigits = 18;
constexpr Wide kMostUnits = 999'999'999'999'999'999;

constexpr auto kPowersOfTen = [] {
    std::array<Wide, 39> powers{1};
    for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();
constexpr Wide powerOfTen(int exponent) {
    return kPowersOfTen[static_cast<std::size_t>(exponent)];
}

Wide divideRounded(Wide value, Wide divisor) {
    const Wide quotient = value / divisor;
    const Wide rest = value % divisor;
    const Wide distance = rest < 0 ? -rest : rest;
    const Wide size = divisor < 0 ? -divisor : divisor;
    if (distance * 2 < size) return quotient;
    return quotient + ((value < 0) == (divisor < 0) ? 1 : -1);
}

Value finite(double value) {
    if (!std::isfinite(value)) return {};
    return value;
}

// Gives up fraction digits first and exactness only when the whole part alone is too long.
Value makeDecimal(Wide units, int scale) {
    int surplus = std::max(0, scale - kMostDigits);
    for (Wide size = (units < 0 ? -units : units) / powerOfTen(surplus); size > kMostUnits; size /= 10)
        ++surplus;
    if (surplus > scale) return finite(static_cast<double>(units) / static_cast<double>(powerOfTen(scale)));
    units = divideRounded(units, powerOfTen(surplus));
    return Decimal{static_cast<std::int64_t>(units), static_cast<std::uint8_t>(scale - surplus)};
}

Value makeInteger(Wide value) {
    if (value > std::numeric_limits<std::int64_t>::max() || value < std::numeric_limits<std::int64_t>::min())
        return static_cast<double>(value);
    return static_cast<std::int64_t>(value);
}

struct Exact {
    Wide units;
    int scale;
};

std::optional<Exact> exact(const Value& value) {
    if (const auto* number = std::get_if<std::int64_t>(&value)) return Exact{*number, 0};
    if (const auto* number = std::get_if<Decimal>(&value)) return Exact{number->units, number->scale};
    return std::nullopt;
}

void align(Exact& left, Exact& right) {
    const int scale = std::max(left.scale, right.scale);
    left.units *= powerOfTen(scale - left.scale);
    right.units *= powerOfTen(scale - right.scale);
    left.scale = right.scale = scale;
}

Value makeExact(Wide units, int scale) {
    return scale ? makeDecimal(units, scale) : makeInteger(units);
}

template <typename ExactStep, typename DoubleStep>
Value calculate(const Value& left, const Value& right, ExactStep exactStep, DoubleStep doubleStep) {
    const auto a = exact(left);
    const auto b = a ? exact(right) : std::nullopt;
    if (b) return exactStep(*a, *b);
    const auto x = toDouble(left);
    const auto y = toDouble(right);
    return x && y ? finite(doubleStep(*x, *y)) : Value{};
}

Value divideExact(Exact a, Exact b) {
    if (b.units == 0) return {};
    if (a.scale == 0 && b.scale == 0) {
        if (a.units % b.units == 0) return makeInteger(a.units / b.units);
        return static_cast<double>(a.units) / static_cast<double>(b.units);
    }
    a.units *= powerOfTen(b.scale);
    const int scale = a.scale;
    // As many digits as fit are made at once; those that turn out to be zeros go again.
    constexpr Wide kRoom = powerOfTen(2 * kMostDigits);
    const Wide size = a.units < 0 ? -a.units : a.units;
    int more = kMostDigits - scale;
    while (more > 0 && size > kRoom / powerOfTen(more)) --more;
    const Value result = makeDecimal(divideRounded(a.units * powerOfTen(more), b.units), scale + more);
    const auto* quotient = std::get_if<Decimal>(&result);
    if (!quotient) return result;
    Decimal shortest = *quotient;
    while (shortest.scale > scale && shortest.units % 10 == 0) shortest.units /= 10, --shortest.scale;
    return shortest;
}

template <typename Round>
Value changeDigits(const Value& value, int digits, Round round) {
    digits = std::clamp(digits, -30, 30);
    auto number = exact(value);
    const auto* real = std::get_if<double>(&value);
    if (real) {
        if (!(std::fabs(*real) < 1e15)) return value;
        std::array<char, 64> text{};
        const auto end =
            std::to_chars(text.data(), text.data() + text.size(), *real, std::chars_format::scientific);
        // The shortest text is the number that the user means: 2.675, not 2.67499999999999982….
        Wide units = 0;
        int scale = 0;
        const char* at = text.data();
        bool fraction = false;
        for (; at < end.ptr && *at != 'e'; ++at) {
            if (*at == '.') fraction = true;
            if (*at < '0' || *at > '9') continue;
            units = units * 10 + (*at - '0');
            scale += fraction;
        }
        int exponent = 0;
        std::from_chars(at + (at[1] == '+' ? 2 : 1), end.ptr, exponent);
        scale -= exponent;
        if (scale > 36) return 0.0;
        if (scale < 0) units *= powerOfTen(-scale), scale = 0;
        number = Exact{*real < 0 ? -units : units, scale};
    }
    if (!number) return {};
    if (digits >= number->scale) return value;
    const int dropped = number->scale - digits;
    if (dropped > 37) return std::int64_t{0};
    const Wide kept = round(number->units, powerOfTen(dropped));
    if (digits <= 0) {
        if (-digits > kMostDigits) return std::int64_t{0};
        return real ? Value(static_cast<double>(kept * powerOfTen(-digits)))
                    : makeInteger(kept * powerOfTen(-digits));
    }
    const Value result = makeDecimal(kept, digits);
    return real ? Value(toDouble(result).value_or(0)) : result;
}

std::string decimalText(const Decimal& decimal) {
    std::string digits = std::to_string(decimal.units < 0 ? -decimal.units : decimal.units);
    if (decimal.scale) {
        if (digits.size() <= decimal.scale) digits.insert(0, decimal.scale + 1 - digits.size(), '0');
        digits.insert(digits.size() - decimal.scale, 1, '.');
    }
    return decimal.units < 0 ? "-" + digits : digits;
}

std::string text(const Date& date) {
    std::array<char, 32> buffer{};
    std::snprintf(buffer.data(), buffer.size(), "%04d-%02d-%02d", date.year, date.month, date.day);
    return buffer.data();
}

std::string text(const Time& time) {
    std::array<char, 32> buffer{};
    std::snprintf(buffer.data(), buffer.size(), time.microsecond ? "%02d:%02d:%02d.%06u" : "%02d:%02d:%02d",
                  time.hour, time.minute, time.second, static_cast<unsigned>(time.microsecond));
    return buffer.data();
}

std::optional<DateTime> moment(const Value& value) {
    if (const auto* date = std::get_if<Date>(&value)) return DateTime{*date, {}};
    if (const auto* dateTime = std::get_if<DateTime>(&value)) return *dateTime;
    return std::nullopt;
}

template <typename T>
std::strong_ordering order(const T& left, const T& right) {
    return left < right   ? std::strong_ordering::less
           : right < left ? std::strong_ordering::greater
                          : std::strong_ordering::equal;
}

}  // namespace

bool isNumeric(Type type) {
    return type == Type::Number || type == Type::Decimal || type == Type::Real || type == Type::Long ||
           type == Type::UnsignedLong;
}

Type typeOf(const Value& value) {
    constexpr std::array kTypes = {Type::None, Type::String, Type::Long,     Type::Number,  Type::Decimal,
                                   Type::Date, Type::Time,   Type::DateTime, Type::Boolean, Type::None};
    return kTypes[value.index()];
}

double toDouble(const Decimal& decimal) {
    constexpr std::int64_t kExact = std::int64_t{1} << std::numeric_limits<double>::digits;
    if (std::abs(decimal.units) <= kExact)
        return static_cast<double>(decimal.units) / static_cast<double>(powerOfTen(decimal.scale));
    // Rounded once only, so that a number that was written down comes back as it was.
    const std::string digits = decimalText(decimal);
    double number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

std::optional<double> toDouble(const Value& value) {
    if (const auto* number = std::get_if<double>(&value)) return *number;
    if (const auto* number = std::get_if<std::int64_t>(&value)) return static_cast<double>(*number);
    if (const auto* number = std::get_if<Decimal>(&value)) return toDouble(*number);
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? 1 : 0;
    return std::nullopt;
}

std::string plainText(const Value& value) {
    if (const auto* string = std::get_if<std::string>(&value)) return *string;
    if (const auto* number = std::get_if<std::int64_t>(&value)) return std::to_string(*number);
    if (const auto* number = std::get_if<Decimal>(&value)) return decimalText(*number);
    if (const auto* date = std::get_if<Date>(&value)) return text(*date);
    if (const auto* time = std::get_if<Time>(&value)) return text(*time);
    if (const auto* both = std::get_if<DateTime>(&value)) return text(both->date) + " " + text(both->time);
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "1" : "0";
    if (const auto* number = std::get_if<double>(&value)) {
        std::array<char, 64> buffer{};
        return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), *number).ptr};
    }
    return {};
}

Value numberFromPlainText(std::string_view text) {
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || !(text[0] == '.' || (text[0] >= '0' && text[0] <= '9'))) return {};
    const auto point = text.find('.');
    const bool plain = text.find_first_not_of("0123456789.") == std::string_view::npos;
    const std::size_t digits = text.size() - (point != std::string_view::npos);
    if (plain && digits > 0 && digits <= kMostDigits && text.find('.', point + 1) == std::string_view::npos) {
        std::int64_t units = 0;
        for (char c : text)
            if (c != '.') units = units * 10 + (c - '0');
        if (negative) units = -units;
        if (digits == text.size() || point + 1 == text.size()) return units;
        return Decimal{units, static_cast<std::uint8_t>(text.size() - point - 1)};
    }
    double number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return {};
    return negative ? -number : number;
}

std::optional<std::strong_ordering> compare(const Value& left, const Value& right) {
    const auto* leftText = std::get_if<std::string>(&left);
    const auto* rightText = std::get_if<std::string>(&right);
    if (leftText && rightText) return order(leftText->compare(*rightText), 0);
    auto a = exact(left);
    auto b = exact(right);
    if (a && b) {
        align(*a, *b);
        return order(a->units, b->units);
    }
    const auto x = toDouble(left);
    const auto y = toDouble(right);
    if (x && y) return std::isnan(*x) || std::isnan(*y) ? std::nullopt : std::optional(order(*x, *y));
    const auto from = moment(left);
    const auto to = moment(right);
    if (from && to) return *from <=> *to;
    const auto* leftTime = std::get_if<Time>(&left);
    const auto* rightTime = std::get_if<Time>(&right);
    if (leftTime && rightTime) return *leftTime <=> *rightTime;
    return std::nullopt;
}

Value add(const Value& left, const Value& right) {
    return calculate(
        left, right,
        [](Exact a, Exact b) {
            align(a, b);
            return makeExact(a.units + b.units, a.scale);
        },
        [](double a, double b) { return a + b; });
}

Value subtract(const Value& left, const Value& right) {
    return calculate(
        left, right,
        [](Exact a, Exact b) {
            align(a, b);
            return makeExact(a.units - b.units, a.scale);
        },
        [](double a, double b) { return a - b; });
}

Value multiply(const Value& left, const Value& right) {
    return calculate(
        left, right, [](Exact a, Exact b) { return makeExact(a.units * b.units, a.scale + b.scale); },
        [](double a, double b) { return a * b; });
}

Value divide(const Value& left, const Value& right) {
    return calculate(left, right, divideExact, [](double a, double b) { return b == 0 ? NAN : a / b; });
}

Value negate(const Value& value) {
    return subtract(std::int64_t{0}, value);
}

Value roundTo(const Value& value, int digits) {
    return changeDigits(value, digits, divideRounded);
}

Value truncateTo(const Value& value, int digits) {
    return changeDigits(value, digits, [](Wide units, Wide divisor) { return units / divisor; });
}

}  // namespace zve
