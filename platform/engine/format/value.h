// The values that cells, arguments and expressions hold: their types, how they compare, and how exactly they
// are calculated with.
#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace zve {

// Type codes of columns and expressions. They are stored in files and shown to callers as numbers.
enum class Type : std::uint8_t {
    None = 0,
    String = 1,
    Number = 2,
    DateTime = 3,
    Date = 4,
    Time = 5,
    Timestamp = 6,
    Blob = 7,
    Boolean = 8,
    Decimal = 10,
    Real = 11,
    Long = 12,
    UnsignedLong = 13,
};

bool isNumeric(Type type);

// As many units as a decimal of any database has.
__extension__ typedef __int128 DecimalUnits;

// An exact number: units / 10^scale, at most 38 digits.
struct Decimal {
    DecimalUnits units = 0;
    std::uint8_t scale = 0;
    bool isRounded = false;  // a quotient in it had no end: its last digits only serve to calculate on
};

struct Date {
    std::int16_t year = 1;
    std::uint8_t month = 1;
    std::uint8_t day = 1;
    auto operator<=>(const Date&) const = default;
};

// Most often one of a day; MariaDB also keeps lengths of time, as 123:59:59 and -02:30:00. All parts of a
// negative one are negative, so that they add up to it.
struct Time {
    std::int16_t hour = 0;
    std::int8_t minute = 0;
    std::int8_t second = 0;
    std::int32_t microsecond = 0;
    auto operator<=>(const Time&) const = default;
};

struct DateTime {
    Date date;
    Time time;
    auto operator<=>(const DateTime&) const = default;
};

struct ValueList;  // the value of an argument that takes several values
using List = std::shared_ptr<const ValueList>;

// The empty alternative is null.
using Value = std::variant<std::monostate, std::string, std::int64_t, double, Decimal, Date, Time, DateTime,
                           bool, List>;

struct ValueList {
    std::vector<Value> items;
};

inline bool isNull(const Value& value) {
    return std::holds_alternative<std::monostate>(value);
}
Type typeOf(const Value& value);
// A text in a column of numbers, dates or times: the database has it there, and nobody knows what it means.
bool isStray(const Value& value, Type type);

// Numbers and booleans as a double; nothing for every other value.
std::optional<double> toDouble(const Value& value);
double toDouble(const Decimal& decimal);

double withDigits(double number, int count);  // rounded to so many

// The value as plain text that does not depend on the user's settings: 1234.5, 2024-01-31, 13:05:00.
std::string plainText(const Value& value);

// The reverse for a number: exact where 38 digits suffice, null when the text is no number.
Value numberFromPlainText(std::string_view text);

// The shortest decimal that means the double; the double itself when that would have too many digits.
Value decimalOf(double number);

// The number without the digits that only serve to calculate on; every other value as it is.
Value settled(const Value& value);

// Order of two values of comparable types, texts as in the alphabet; nothing when one is null or they cannot
// be compared.
std::optional<std::strong_ordering> compare(const Value& left, const Value& right);
// The same for what was calculated: numbers are equal when what lies between them is noise.
std::optional<std::strong_ordering> compareResults(const Value& left, const Value& right);

// What is left when more than half of the larger number has gone: the rest has no more decimals than the 15
// digits of that number.
double withoutNoise(double rest, double largest);

// Exact as long as both sides are; a quotient counts with as many digits as its longer side, but at least 18.
// Falls back to double where 38 digits do not hold the whole part. Null in, null out.
Value add(const Value& left, const Value& right);
Value subtract(const Value& left, const Value& right);
Value multiply(const Value& left, const Value& right);
Value divide(const Value& left, const Value& right);     // null when dividing by zero
Value remainder(const Value& left, const Value& right);  // with the sign of the left side
Value negate(const Value& value);
Value roundTo(const Value& value, int digits);  // half away from zero
Value truncateTo(const Value& value, int digits);

}  // namespace zve
