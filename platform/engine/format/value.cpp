#include "engine/format/value.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <limits>

#include "engine/property/letters.h"

namespace zve {
namespace {

using Wide = DecimalUnits;
__extension__ typedef unsigned __int128 Size;
constexpr int kMostDigits = 38;
constexpr int kUsualDigits = 18;  // of quotients without an end
constexpr int kSpareDigits = 9;   // behind them, so that sums and products of quotients come out
constexpr int kRealDigits = std::numeric_limits<double>::digits10;

constexpr auto kPowersOfTen = [] {
    std::array<Wide, kMostDigits + 1> powers{1};
    for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();
constexpr Wide powerOfTen(int exponent) {
    return kPowersOfTen[static_cast<std::size_t>(exponent)];
}

Size sizeOf(Wide value) {
    return value < 0 ? -static_cast<Size>(value) : static_cast<Size>(value);
}

int digitsIn(Wide value) {
    const Size size = sizeOf(value);
    const auto longer =
        std::ranges::find_if(kPowersOfTen, [&](Wide power) { return static_cast<Size>(power) > size; });
    return static_cast<int>(longer - kPowersOfTen.begin());
}

Wide divideRounded(Wide value, Wide divisor) {
    const Wide quotient = value / divisor;
    const Size rest = sizeOf(value % divisor);
    if (rest < sizeOf(divisor) - rest) return quotient;
    return quotient + ((value < 0) == (divisor < 0) ? 1 : -1);
}

struct Exact {
    Wide units;
    int scale;
    bool isRounded = false;
};

Value finite(double value) {
    if (!std::isfinite(value)) return {};
    return value + 0.0;  // which makes a negative zero a plain one
}

// Gives up fraction digits first and exactness only when the whole part alone is too long.
Value makeDecimal(Exact number, int mostDigits = kMostDigits) {
    auto [units, scale, isRounded] = number;
    if (scale <= kMostDigits && sizeOf(units) < static_cast<Size>(powerOfTen(mostDigits)))
        return Decimal{units, static_cast<std::uint8_t>(scale), isRounded};
    const int surplus = std::min(std::max(digitsIn(units) - mostDigits, scale - kMostDigits), scale);
    if (surplus > kMostDigits) return Decimal{};
    if (surplus > 0) {
        units = divideRounded(units, powerOfTen(surplus));
        scale -= surplus;
    }
    if (digitsIn(units) > kMostDigits)
        return finite(static_cast<double>(units) / static_cast<double>(powerOfTen(scale)));
    return Decimal{units, static_cast<std::uint8_t>(scale), isRounded};
}

Value makeInteger(Wide value) {
    if (value > std::numeric_limits<std::int64_t>::max() || value < std::numeric_limits<std::int64_t>::min())
        return makeDecimal({value, 0});
    return static_cast<std::int64_t>(value);
}

double toDouble(const Exact& number) {
    return zve::toDouble(Decimal{number.units, static_cast<std::uint8_t>(number.scale)});
}

std::optional<Exact> exact(const Value& value) {
    if (const auto* number = std::get_if<std::int64_t>(&value)) return Exact{*number, 0};
    if (const auto* flag = std::get_if<bool>(&value)) return Exact{*flag ? 1 : 0, 0};
    if (const auto* number = std::get_if<Decimal>(&value))
        return Exact{number->units, number->scale, number->isRounded};
    return std::nullopt;
}

Exact shortened(const Exact& number, int scale) {
    if (scale >= number.scale) return number;
    return {divideRounded(number.units, powerOfTen(number.scale - scale)), scale, number.isRounded};
}

Exact settled(const Exact& number) {
    if (!number.isRounded) return number;
    Exact result = shortened(number, std::max(number.scale - kSpareDigits, 0));
    result.isRounded = false;
    return result;
}

int digitsBeforePoint(double number) {
    return static_cast<int>(std::floor(std::log10(std::fabs(number)))) + 1;
}

// The 15 digits of a double that count; nothing where they don't reach the point.
std::optional<Exact> settled(double number) {
    if (number == 0) return Exact{0, 0};
    const int scale = std::min(kRealDigits - digitsBeforePoint(number), kMostDigits);
    if (!std::isfinite(number) || scale < 0) return std::nullopt;
    return Exact{std::llround(number * std::pow(10.0, scale)), scale};
}

// What is beyond the digits that both can have counts for nothing: a sum could not hold it either.
void align(Exact& left, Exact& right) {
    if (left.scale == right.scale) return;
    Exact& shorter = left.scale < right.scale ? left : right;
    Exact& longer = left.scale < right.scale ? right : left;
    const int room = kMostDigits - digitsIn(shorter.units);
    const int more = std::min(longer.scale - shorter.scale, std::max(room, 0));
    shorter.units *= powerOfTen(more);
    shorter.scale += more;
    if (longer.scale > shorter.scale) {
        longer.units = divideRounded(longer.units, powerOfTen(longer.scale - shorter.scale));
        longer.scale = shorter.scale;
    }
}

std::strong_ordering order(const Exact& left, const Exact& right) {
    const auto parts = [](const Exact& number) {
        const Wide one = powerOfTen(number.scale);
        const Wide fraction = number.units % one * powerOfTen(kMostDigits - number.scale);
        return std::pair(number.units / one, fraction);
    };
    const auto [a, b] = std::pair(parts(left), parts(right));
    return a < b   ? std::strong_ordering::less
           : b < a ? std::strong_ordering::greater
                   : std::strong_ordering::equal;
}

Value addExact(Exact a, Exact b) {
    const int known = std::min(a.isRounded ? a.scale : kMostDigits, b.isRounded ? b.scale : kMostDigits);
    align(a, b);
    Wide sum = 0;
    if (__builtin_add_overflow(a.units, b.units, &sum)) {
        if (a.scale == 0) return toDouble(a) + toDouble(b);
        sum = divideRounded(a.units, 10) + divideRounded(b.units, 10);
        --a.scale;
    }
    const Exact result = shortened({sum, a.scale, a.isRounded || b.isRounded}, known);
    return result.scale ? makeDecimal(result) : makeInteger(result.units);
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

// What is calculated with a quotient has no more digits than that.
int knownDigits(const Exact& a, const Exact& b) {
    const auto known = [](const Exact& number) {
        return number.isRounded ? std::max(digitsIn(number.units), 1) : kMostDigits;
    };
    return std::min(known(a), known(b));
}

// Small quotients run out of places behind the point.
bool hasLessThanDouble(int digits, int possible) {
    return digits < std::min(possible, kRealDigits + kSpareDigits);
}

// Nearly all numbers that are compared aren't.
bool areClose(const Value& left, const Value& right) {
    const auto x = zve::toDouble(left), y = zve::toDouble(right);
    return x && y && std::fabs(*x - *y) < 1e-9 * std::fabs(*x);
}

double sumOf(double a, double b) {
    return withoutNoise(a + b, std::max(std::fabs(a), std::fabs(b)));
}

// A product that is too long for its digits, from the lowest part up.
class LongProduct {
  public:
    LongProduct(Size left, Size right) {
        const std::array a{static_cast<std::uint64_t>(left), static_cast<std::uint64_t>(left >> 64)};
        const std::array b{static_cast<std::uint64_t>(right), static_cast<std::uint64_t>(right >> 64)};
        for (std::size_t i = 0; i < 2; ++i) {
            Size carry = 0;
            for (std::size_t j = 0; j < 2; ++j) {
                carry += Size{a[i]} * b[j] + parts_[i + j];
                parts_[i + j] = static_cast<std::uint64_t>(carry);
                carry >>= 64;
            }
            parts_[i + 2] = static_cast<std::uint64_t>(carry);
        }
    }
    int dropDigit() {
        Size rest = 0;
        for (std::size_t i = parts_.size(); i-- > 0;) {
            rest = rest << 64 | parts_[i];
            parts_[i] = static_cast<std::uint64_t>(rest / 10);
            rest %= 10;
        }
        return static_cast<int>(rest);
    }
    bool fits(int digits) const {
        return !parts_[2] && !parts_[3] && low() < static_cast<Size>(powerOfTen(digits));
    }
    Size low() const { return Size{parts_[1]} << 64 | parts_[0]; }

  private:
    std::array<std::uint64_t, 4> parts_{};
};

Value multiplyExact(Exact a, Exact b) {
    const bool isRounded = a.isRounded || b.isRounded;
    const int digits = knownDigits(a, b);
    int scale = a.scale + b.scale;
    Wide units = 0;
    if (__builtin_mul_overflow(a.units, b.units, &units)) {
        LongProduct product(sizeOf(a.units), sizeOf(b.units));
        int dropped = 0;
        for (; !product.fits(digits) && scale > 0; --scale) dropped = product.dropDigit();
        if (!product.fits(kMostDigits)) return finite(toDouble(a) * toDouble(b));
        units = static_cast<Wide>(product.low()) + (dropped >= 5 ? 1 : 0);
        if ((a.units < 0) != (b.units < 0)) units = -units;
    }
    if (isRounded && scale > kMostDigits &&
        hasLessThanDouble(digitsIn(units) - (scale - kMostDigits), digits))
        return finite(toDouble(a) * toDouble(b));
    return scale ? makeDecimal({units, scale, isRounded}, digits) : makeInteger(units);
}

std::optional<Exact> countingDigits(const Value& value) {
    if (const auto* real = std::get_if<double>(&value)) return settled(*real);
    const auto number = exact(value);
    return number ? std::optional(settled(*number)) : std::nullopt;
}

struct NextDigit {
    Size digit;
    Size rest;
};
NextDigit nextDigit(Size rest, Size divisor) {
    constexpr Size kShort = Size{1} << 60;
    if (divisor < kShort) {
        const auto ten = static_cast<std::uint64_t>(rest) * 10;
        const auto part = static_cast<std::uint64_t>(divisor);
        return {ten / part, ten % part};
    }
    // Ten times the rest might not fit.
    NextDigit next{};
    for (int i = 0; i < 10; ++i) {
        const bool isFull = next.rest >= divisor - rest;
        next.rest = isFull ? next.rest - (divisor - rest) : next.rest + rest;
        next.digit += isFull;
    }
    return next;
}

Value divideExact(Exact a, Exact b) {
    if (settled(b).units == 0) return {};
    const bool areWhole = a.scale == 0 && b.scale == 0;
    if (areWhole && a.units % b.units == 0) return makeInteger(a.units / b.units);
    const int wanted = std::max({digitsIn(a.units), digitsIn(b.units), kUsualDigits});
    if (areWhole && wanted == kUsualDigits) return toDouble(a) / toDouble(b);
    const int digits = std::min(wanted + kSpareDigits, knownDigits(a, b));
    const Size divisor = sizeOf(b.units);
    Size quotient = sizeOf(a.units) / divisor, rest = sizeOf(a.units) % divisor;
    int scale = a.scale - b.scale;
    int length = digitsIn(static_cast<Wide>(quotient));
    for (; scale < 0 || (length < digits && scale < kMostDigits && (rest || scale < a.scale)); ++scale) {
        if (length == kMostDigits) return finite(toDouble(a) / toDouble(b));
        const auto [digit, left] = nextDigit(rest, divisor);
        quotient = quotient * 10 + digit;
        rest = left;
        length += quotient > 0;
    }
    if (rest && hasLessThanDouble(length, digits)) return finite(toDouble(a) / toDouble(b));
    if (rest >= divisor - rest) ++quotient;
    const Wide units = static_cast<Wide>(quotient);
    const bool isRounded = rest != 0 || a.isRounded || b.isRounded;
    return makeDecimal({(a.units < 0) != (b.units < 0) ? -units : units, scale, isRounded});
}

Value remainderOf(Exact a, Exact b) {
    if (b.units == 0) return {};
    const int scale = std::max(a.scale, b.scale);
    Size divisor = sizeOf(b.units);
    for (; b.scale < scale; ++b.scale, divisor *= 10)
        if (divisor > static_cast<Size>(powerOfTen(kMostDigits - 1))) return makeDecimal(a);
    Size rest = sizeOf(a.units) % divisor;
    for (; a.scale < scale; ++a.scale) rest = nextDigit(rest, divisor).rest;
    const Wide units = a.units < 0 ? -static_cast<Wide>(rest) : static_cast<Wide>(rest);
    return scale ? makeDecimal({units, scale}) : makeInteger(units);
}

template <typename Round>
Value changeDigits(const Value& value, int digits, Round round) {
    digits = std::clamp(digits, -kMostDigits, kMostDigits);
    const auto* real = std::get_if<double>(&value);
    // What people see is what they mean: 2.675, not 2.67499999999999982….
    const auto number = countingDigits(value);
    if (!number) return real ? value : Value();
    if (digits >= number->scale) return value;
    const int dropped = number->scale - digits;
    if (dropped > kMostDigits) return std::int64_t{0};
    const Wide kept = round(number->units, powerOfTen(dropped));
    if (digits <= 0) {
        return real ? Value(static_cast<double>(kept * powerOfTen(-digits)))
                    : makeInteger(kept * powerOfTen(-digits));
    }
    const Value result = makeDecimal({kept, digits});
    return real ? Value(toDouble(result).value_or(0)) : result;
}

// All digits of a number, at least one.
std::string digitsOf(Size size) {
    constexpr std::uint64_t kPart = 1'000'000'000'000'000'000;
    if (size < kPart) return std::to_string(static_cast<std::uint64_t>(size));
    const std::string last = std::to_string(static_cast<std::uint64_t>(size % kPart));
    return digitsOf(size / kPart) + std::string(18 - last.size(), '0') + last;
}

Decimal counting(const Decimal& decimal) {
    const Exact number = settled(Exact{decimal.units, decimal.scale, decimal.isRounded});
    return {number.units, static_cast<std::uint8_t>(number.scale)};
}

std::string decimalText(const Decimal& decimal) {
    std::string digits = digitsOf(sizeOf(decimal.units));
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
    std::snprintf(buffer.data(), buffer.size(),
                  time.microsecond ? "%s%02d:%02d:%02d.%06d" : "%s%02d:%02d:%02d", time < Time() ? "-" : "",
                  std::abs(time.hour), std::abs(time.minute), std::abs(time.second),
                  std::abs(time.microsecond));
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

bool isStray(const Value& value, Type type) {
    const bool isMoment = type == Type::Date || type == Type::Time || type == Type::DateTime;
    return std::holds_alternative<std::string>(value) && (isNumeric(type) || isMoment);
}

Type typeOf(const Value& value) {
    constexpr std::array kTypes = {Type::None, Type::String, Type::Long,     Type::Number,  Type::Decimal,
                                   Type::Date, Type::Time,   Type::DateTime, Type::Boolean, Type::None};
    return kTypes[value.index()];
}

double toDouble(const Decimal& decimal) {
    if (decimal.isRounded) return toDouble(counting(decimal));
    constexpr Size kExact = Size{1} << std::numeric_limits<double>::digits;
    constexpr int kExactPower = 22;  // the longest power of ten that a double holds
    if (sizeOf(decimal.units) <= kExact && decimal.scale <= kExactPower)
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

double withDigits(double number, int count) {
    std::array<char, 32> digits;
    const char* const end =
        std::to_chars(digits.data(), digits.data() + digits.size(), number, std::chars_format::general, count)
            .ptr;
    std::from_chars(digits.data(), end, number);
    return number;
}

std::string plainText(const Value& value) {
    if (const auto* string = std::get_if<std::string>(&value)) return *string;
    if (const auto* number = std::get_if<std::int64_t>(&value)) return std::to_string(*number);
    if (const auto* number = std::get_if<Decimal>(&value)) return decimalText(counting(*number));
    if (const auto* date = std::get_if<Date>(&value)) return text(*date);
    if (const auto* time = std::get_if<Time>(&value)) return text(*time);
    if (const auto* both = std::get_if<DateTime>(&value)) return text(both->date) + " " + text(both->time);
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "1" : "0";
    if (const auto* number = std::get_if<double>(&value)) {
        // Round amounts would be shorter as 1e+05, which nobody reads as one.
        constexpr double kSmallest = 1e-7, kLargest = 1e16;
        const double plain = *number + 0.0, size = std::fabs(plain);
        std::array<char, 64> buffer{};
        char *const begin = buffer.data(), *const end = begin + buffer.size();
        const bool isWrittenOut = size >= kSmallest && size < kLargest;
        return {begin, (isWrittenOut ? std::to_chars(begin, end, plain, std::chars_format::fixed)
                                     : std::to_chars(begin, end, plain))
                           .ptr};
    }
    return {};
}

namespace {

// Long numbers are slow to make, and rare.
Wide unitsIn(std::string_view text) {
    const auto partIn = [](std::string_view digits) {
        std::int64_t part = 0;
        for (const char c : digits)
            if (c != '.') part = part * 10 + (c - '0');
        return part;
    };
    constexpr std::size_t kPart = 18;
    Wide units = partIn(text.substr(0, kPart));
    for (text.remove_prefix(std::min(kPart, text.size())); !text.empty();
         text.remove_prefix(std::min(kPart, text.size()))) {
        const std::string_view part = text.substr(0, kPart);
        const bool hasPoint = part.find('.') != std::string_view::npos;
        units = units * powerOfTen(static_cast<int>(part.size()) - hasPoint) + partIn(part);
    }
    return units;
}

}  // namespace

Value numberFromPlainText(std::string_view text) {
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || !(text[0] == '.' || (text[0] >= '0' && text[0] <= '9'))) return {};
    while (text.size() > 1 && text[0] == '0' && text[1] != '.') text.remove_prefix(1);
    const auto point = text.find('.');
    const bool plain = text.find_first_not_of("0123456789.") == std::string_view::npos;
    const std::size_t digits = text.size() - (point != std::string_view::npos) - text.starts_with("0.");
    if (plain && digits > 0 && digits <= kMostDigits && text.find('.', point + 1) == std::string_view::npos) {
        const bool isWhole = digits == text.size() || point + 1 == text.size();
        const Wide units = negative ? -unitsIn(text) : unitsIn(text);
        if (isWhole) return makeInteger(units);
        return Decimal{units, static_cast<std::uint8_t>(text.size() - point - 1)};
    }
    double number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    if (read.ec != std::errc() || read.ptr != text.data() + text.size()) return {};
    return negative ? -number : number;
}

Value decimalOf(double number) {
    std::array<char, 400> digits;  // the largest number has 309
    const auto end =
        std::to_chars(digits.data(), digits.data() + digits.size(), number, std::chars_format::fixed);
    const Value decimal = numberFromPlainText({digits.data(), end.ptr});
    return isNull(decimal) ? Value(number) : decimal;
}

Value settled(const Value& value) {
    const auto* decimal = std::get_if<Decimal>(&value);
    return decimal ? counting(*decimal) : value;
}

double withoutNoise(double rest, double largest) {
    if (rest == 0 || std::fabs(rest) * 2 >= largest) return rest;
    const double power = std::pow(10.0, kRealDigits - digitsBeforePoint(largest));
    return power > 1 && std::isfinite(rest * power) ? std::round(rest * power) / power : rest;
}

std::optional<std::strong_ordering> compare(const Value& left, const Value& right) {
    const auto* leftText = std::get_if<std::string>(&left);
    const auto* rightText = std::get_if<std::string>(&right);
    if (leftText && rightText) return compareInAlphabet(*leftText, *rightText);
    const auto a = exact(left);
    const auto b = a ? exact(right) : std::nullopt;
    if (b && (a->isRounded || b->isRounded)) return order(settled(*a), settled(*b));
    if (b) return a->scale == b->scale ? order(a->units, b->units) : order(*a, *b);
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

std::optional<std::strong_ordering> compareResults(const Value& left, const Value& right) {
    const auto order = compare(left, right);
    const auto isQuotient = [](const Value& value) {
        const auto* decimal = std::get_if<Decimal>(&value);
        return decimal && decimal->isRounded;
    };
    const bool areReal = std::holds_alternative<double>(left) || std::holds_alternative<double>(right);
    const bool mayBeNoise = isQuotient(left) || isQuotient(right) || (areReal && areClose(left, right));
    if (!order || *order == 0 || !mayBeNoise) return order;
    return compare(subtract(left, right), std::int64_t{0}) == std::strong_ordering::equal
               ? std::strong_ordering::equal
               : order;
}

Value add(const Value& left, const Value& right) {
    return calculate(left, right, addExact, sumOf);
}

Value subtract(const Value& left, const Value& right) {
    return calculate(
        left, right,
        [](Exact a, Exact b) {
            return addExact(a, {-b.units, b.scale, b.isRounded});
        },
        [](double a, double b) { return sumOf(a, -b); });
}

Value multiply(const Value& left, const Value& right) {
    return calculate(left, right, multiplyExact, [](double a, double b) { return a * b; });
}

Value divide(const Value& left, const Value& right) {
    return calculate(left, right, divideExact, [](double a, double b) { return b == 0 ? NAN : a / b; });
}

Value remainder(const Value& left, const Value& right) {
    const auto a = countingDigits(left), b = countingDigits(right);
    const auto x = toDouble(left), y = toDouble(right);
    const bool isReal = std::holds_alternative<double>(left) || std::holds_alternative<double>(right);
    if (!x || !y) return {};
    if (!a || !b) return finite(std::fmod(*x, *y));
    const Value rest = remainderOf(*a, *b);
    return isReal && !isNull(rest) ? Value(*toDouble(rest)) : rest;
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
