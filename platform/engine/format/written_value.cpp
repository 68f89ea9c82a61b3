#include "engine/format/written_value.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <string>

#include "ascii/ascii.h"
#include "engine/format/beside_number.h"
#include "engine/format/date_order.h"
#include "engine/format/date_reading.h"
#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"
#include "engine/source/escape.h"

namespace zve {
namespace {

using ascii::isDigit;

// "5.-", "5,--" and in India "5/-" have no smaller coins.
std::string_view withoutMissingCoins(std::string_view behind) {
    constexpr std::size_t kMostDashes = 2;
    if (behind.find_first_of(".,:/") != 0) return behind;
    const std::size_t end = std::min(behind.find_first_not_of('-', 1), behind.size());
    return end > 1 && end <= 1 + kMostDashes ? behind.substr(end) : behind;
}

// A number may begin with its point.
std::size_t beginOfNumber(std::string_view text) {
    const std::size_t first = std::min(text.find_first_of("0123456789-+"), text.size());
    if (first == 0 || first == text.size() || !isDigit(text[first])) return first;
    const std::string_view before = text.substr(0, first - 1);
    const bool hasPoint = text[first - 1] == '.' || text[first - 1] == ',';
    const bool isApart = before.empty() || before.ends_with(' ') || endsWithSign(before);
    return first - (hasPoint && isApart);
}

std::string withoutCurrency(std::string_view text) {
    const std::size_t first = beginOfNumber(text);
    const std::size_t last = text.find_last_of("0123456789") + 1;
    if (first >= last) return std::string(text);
    const auto mayStand = [](std::string_view word, Side side) {
        return ascii::trimmed(word).empty() || keepsNumber(ascii::trimmed(word), side);
    };
    const std::string_view behind = text.substr(last), currency = withoutMissingCoins(behind);
    if (!mayStand(text.substr(0, first), Side::Before) || !mayStand(currency, Side::After))
        return std::string(text);
    std::string number(text.substr(first, last - first));
    // The comma of "1.234,-" tells that the point begins no fraction.
    const bool tellsPoint = currency.size() < behind.size() && behind.find_first_of(".,") == 0;
    if (tellsPoint && number.find_first_of(".,") != number.npos) number.append({behind[0], '0', '0'});
    return number;
}

// In "0,123" and "1234,567" the separator begins a fraction, in another country's way.
bool beginsLikeThousands(std::string_view text) {
    const std::size_t first = text.find_first_of("0123456789");
    const std::size_t place = text.find(formatSettings().thousandsSeparator);
    if (place == text.npos) return true;
    return first < place && place - first <= 3 && text[first] != '0';
}

// The number keys have a point, also in countries that have no use for it. Three digits behind it may be
// somebody's thousands.
std::string withOwnPoint(std::string number) {
    constexpr std::size_t kThousand = 3;
    const FormatSettings& settings = formatSettings();
    const std::size_t point = number.find_first_of(".,");
    const bool isForeign = settings.decimalPoint != '.' && settings.thousandsSeparator != '.';
    if (isForeign && point != number.npos && number.size() - point != 1 + kThousand && number[point] == '.')
        number[point] = settings.decimalPoint;
    return number;
}

Value writtenNumber(std::string_view written) {
    const std::string signs = withPlainSigns(written);
    const std::string_view text = ascii::trimmed(signs);
    const Value number = parseNumber(text);
    if (!isNull(number)) return beginsLikeThousands(text) ? number : Value();
    const std::string bare = withOwnPoint(bareAmount(text));
    return beginsLikeThousands(bare) ? parseNumber(bare) : Value();
}

enum class Year { Short, Whole, Wrong };

// Whether the date says its century. A year of three digits lacks one.
Year yearIn(std::string_view text) {
    constexpr int kParts = 3;
    Year year = Year::Short;
    for (int part = 0; part < kParts; ++part) {
        text.remove_prefix(std::min(text.find_first_of("0123456789"), text.size()));
        const auto end = std::ranges::find_if_not(text, ascii::isDigit);
        const auto digits = static_cast<std::size_t>(end - text.begin());
        if (digits == 3 || digits > 4) return Year::Wrong;
        if (digits == 4) year = Year::Whole;
        text.remove_prefix(digits);
    }
    return year;
}

// Nothing where both orders make a date of it.
Value onlyDateIn(std::string_view text, Type type) {
    const Value monthFirst = parseValue(text, type, pictureInOrder("mdy", text));
    const Value dayFirst = parseValue(text, type, pictureInOrder("dmy", text));
    if (isNull(monthFirst) || isNull(dayFirst)) return isNull(monthFirst) ? dayFirst : monthFirst;
    return compare(monthFirst, dayFirst) == std::strong_ordering::equal ? dayFirst : Value();
}

Value writtenDate(std::string_view text, Type type, std::string_view picture) {
    const Year year = yearIn(text);
    if (year == Year::Wrong) return {};
    const Value date = parseValue(text, type, picture);
    // Without its century, "24/11/31" could be anything where short years stand in front.
    if (!isNull(date) || year == Year::Short) return date;
    // Who slips in the month, as in "03/13/2026" for the 3rd of December, doesn't mean the 13th of March.
    const std::vector<std::string> orders = ordersOf(text, picture).all;
    const bool isKnown = !orders.empty() && orders.front().ends_with('y');
    if (isKnown) return {};
    // "2012 05" is no day of 2005.
    const Value only = onlyDateIn(text, type);
    const std::string whole = plainText(only).substr(0, 4);
    return text.find(whole) == text.npos ? Value() : only;
}

}  // namespace

std::string bareAmount(std::string_view written) {
    const std::string signs = withPlainSigns(written);
    const std::string_view text = ascii::trimmed(signs);
    const bool isBracketed = text.starts_with('(') && text.ends_with(')');
    const bool isNegative = isBracketed || text.starts_with('-');
    const std::string_view amount = text.substr(isNegative, text.size() - isNegative - isBracketed);
    const std::string bare = withoutCurrency(amount);
    if (isNegative && (bare.starts_with('-') || bare.starts_with('+'))) return {};
    return (isNegative ? "-" : "") + bare;
}

Value realOf(const Value& number) {
    const double real = toDouble(number).value_or(0);
    const bool isWhole = !std::holds_alternative<double>(number) &&
                         compare(roundTo(number, 0), number) == std::strong_ordering::equal;
    return isWhole && compare(decimalOf(real), number) != std::strong_ordering::equal ? Value() : Value(real);
}

Value exactly(const Value& number, Type type) {
    if (isNull(number) || type == Type::Decimal) return number;
    if (type != Type::Long && type != Type::UnsignedLong) return realOf(number);
    const Value whole = roundTo(number, 0);
    return compare(whole, number) == std::strong_ordering::equal ? whole : Value();
}

std::string writtenAsDate(std::string_view text) {
    constexpr std::size_t kDigits = 8, kMonth = 4, kDay = 6;
    constexpr std::string_view kMostMonths = "12", kMostDays = "31";
    std::string date = withPlainSigns(text);
    const std::string_view whole = ascii::trimmed(date), digits = whole.substr(0, whole.find(' '));
    const bool hasCentury = digits.starts_with("19") || digits.starts_with("20");
    if (digits.size() != kDigits || !hasCentury || !std::ranges::all_of(digits, isDigit)) return date;
    const std::string_view month = digits.substr(kMonth, 2), day = digits.substr(kDay);
    if (month == "00" || month > kMostMonths || day == "00" || day > kMostDays) return date;
    return std::string(whole).insert(kDay, "-").insert(kMonth, "-");
}

namespace {

// Whatever its century.
Value meantValue(std::string_view text, Type type, std::string_view picture) {
    const bool isOfSeveralCells = ascii::trimmed(text).find_first_of("\t\r\n") != text.npos;
    if (type != Type::String && isOfSeveralCells) return {};
    if (isNumeric(type)) return exactly(writtenNumber(text), type);
    if (type == Type::Date || type == Type::DateTime) return writtenDate(writtenAsDate(text), type, picture);
    return parseValue(type == Type::Time ? withPlainSigns(text) : std::string(text), type, picture);
}

constexpr int kCentury = 100;

// Null: the value has none.
auto dateIn(auto& value) {
    auto* const moment = std::get_if<DateTime>(&value);
    return moment ? &moment->date : std::get_if<Date>(&value);
}

}  // namespace

Value writtenValue(std::string_view text, Type type, std::string_view picture) {
    Value value = meantValue(text, type, picture);
    return isCenturyUnsure(text, value) ? Value() : value;
}

Value inFormerCentury(std::string_view text, Type type, std::string_view picture, const Value& former,
                      std::string_view shown) {
    Value typed = meantValue(text, type, picture);
    auto* const date = dateIn(typed);
    const auto* const known = dateIn(former);
    if (!date || !known || date->year % kCentury != known->year % kCentury) return {};
    const auto tellsYear = [](std::string_view written, int year) {
        return withPlainSigns(written).find(std::to_string(year)) != std::string::npos;
    };
    if (tellsYear(text, date->year) || tellsYear(shown, known->year)) return {};
    const bool isDay = makeDate(known->year, date->month, date->day, *date) == DateTimeError::None;
    return isDay ? typed : Value();  // no 29th of February in some
}

// One for each habit, where the date is refused because people have two.
static std::vector<Value> valuesOfHabits(const std::string& text, Type type, std::string_view picture) {
    if (type != Type::Date && type != Type::DateTime) return {};
    const DateOrders orders = ordersOf(text, picture);
    if (!orders.areOfTwoHabits) return {};
    std::vector<Value> values;
    for (const std::string& order : {orders.all[0], orders.all[1]})
        values.push_back(parseValue(text, type, pictureInOrder(order, text)));
    std::erase_if(values, isNull);
    return values;
}

std::vector<Value> soughtValues(std::string_view text, Type type, std::string_view picture) {
    std::vector<Value> values{meantValue(text, type, picture)};
    if (isNull(values[0]) && type == Type::Time) values[0] = writtenLength(text);
    if (isNull(values[0])) values = valuesOfHabits(withPlainSigns(text), type, picture);
    for (std::size_t i = values.size(); i-- > 0;) {
        if (!isCenturyUnsure(text, values[i])) continue;
        Value former = values[i];
        dateIn(former)->year -= kCentury;
        values.insert(values.begin() + static_cast<std::ptrdiff_t>(i), std::move(former));
    }
    return values;
}

// Nobody writes birthdays of people who aren't born yet, and few what lies so far ahead.
bool isFarAhead(int year) {
    constexpr int kFewYears = 3;
    return year > currentDateTime().date.year + kFewYears;
}

bool isCenturyUnsure(std::string_view text, const Value& date) {
    const Date* const day = dateIn(date);
    return day && isFarAhead(day->year) && yearIn(withPlainSigns(text)) == Year::Short;
}

static DateTimeError errorIn(const std::string& text, Type type, std::string_view picture) {
    if (type != Type::Date && type != Type::DateTime) return DateTimeError::None;
    DateTime moment;
    const DateTimeKind kind = type == Type::Date ? DateTimeKind::Date : DateTimeKind::DateTime;
    return parseDateTime(text, kind, moment, picture);
}

// In each of which dates are written somewhere.
static constexpr std::string_view kOrders[] = {"ymd", "mdy", "dmy"};

bool isShortDate(std::string_view digits) {
    constexpr std::size_t kDigits = 6;
    if (digits.size() != kDigits || !std::ranges::all_of(digits, isDigit)) return false;
    const std::string date = std::string(digits).insert(4, "-").insert(2, "-");
    return std::ranges::any_of(kOrders, [&](std::string_view order) {
        return !isNull(parseValue(date, Type::Date, pictureInOrder(order, date)));
    });
}

bool needsWholeYear(std::string_view written, Type type, std::string_view picture) {
    if (type != Type::Date && type != Type::DateTime) return false;
    const std::string text = withPlainSigns(written);
    if (yearIn(text) != Year::Short) return false;
    const DateTimeError error = errorIn(text, type, picture);
    // "31.2.27" is no day in 2031, but "49-03-12" can only begin with its year.
    constexpr int kMostDays = 31;
    if (error == DateTimeError::Day && std::atoi(text.c_str()) <= kMostDays) return false;
    return error == DateTimeError::Year || std::ranges::any_of(kOrders, [&](std::string_view order) {
               return isCenturyUnsure(text, parseValue(text, type, pictureInOrder(order, text)));
           });
}

std::string_view faultOfDate(std::string_view text, Type type, std::string_view picture) {
    if (needsWholeYear(text, type, picture)) return kNeedsWholeYear;
    const bool lacksDay = errorIn(writtenAsDate(text), type, picture) == DateTimeError::Day;
    return lacksDay ? " There is no such day." : "";
}

std::optional<Date> writtenDay(std::string_view text, std::string_view picture) {
    text = ascii::trimmed(text);
    const Value date = writtenValue(text, Type::Date, picture);
    const bool takesTime = !isNull(writtenValue(std::string(text) + " 00:00:00", Type::DateTime));
    return takesTime && !isNull(date) ? std::optional(std::get<Date>(date)) : std::nullopt;
}

char decimalKeySign(Type type) {
    return isNumeric(type) ? formatSettings().decimalPoint : '\0';
}

std::string_view withoutQuotes(std::string_view text) {
    const bool isQuoted =
        text.size() > 1 && text.front() == text.back() && (text.front() == '\'' || text.front() == '"');
    return isQuoted ? text.substr(1, text.size() - 2) : text;
}

namespace {

// What stands in quotes may hold any separator.
std::size_t endOfQuoted(std::string_view text) {
    const std::size_t begin = text.find_first_not_of(' ');
    if (begin == text.npos || (text[begin] != '"' && text[begin] != '\'')) return 0;
    for (std::size_t at = text.find(text[begin], begin + 1); at != text.npos;
         at = text.find(text[begin], at + 1)) {
        const std::size_t next = text.find_first_not_of(' ', at + 1);
        if (next == text.npos || text[next] == ',' || text[next] == ';') return at + 1;
    }
    return 0;
}

bool hasSemicolonBetween(std::string_view text, Type type) {
    while (true) {
        const std::size_t at = text.find_first_of(",;", type == Type::String ? endOfQuoted(text) : 0);
        if (at == text.npos || text[at] == ';') return at != text.npos;
        text.remove_prefix(at + 1);
    }
}

}  // namespace

std::vector<std::string_view> writtenList(std::string_view text, Type type) {
    // Who writes fractions with a comma puts a blank behind those of a list.
    const bool hasFractions = isNumeric(type) && formatSettings().decimalPoint == ',';
    const std::string_view separator = hasSemicolonBetween(text, type) ? ";" : hasFractions ? ", " : ",";
    const auto isValue = [&](std::string_view written) { return !isNull(writtenValue(written, type)); };
    std::vector<std::string_view> values;
    while (!ascii::trimmed(text).empty()) {
        const std::size_t quoted = type == Type::String ? endOfQuoted(text) : 0;
        const std::size_t end = std::min(text.find(separator, quoted), text.size());
        const std::string_view value = ascii::trimmed(text.substr(0, end));
        text.remove_prefix(std::min(end + separator.size(), text.size()));
        // A value may have the separator itself, as "13:00:00,5" and "May 12, 2026" do.
        const std::string_view whole =
            values.empty() ? value : std::string_view(values.back().data(), value.data() + value.size());
        if (values.empty() || isValue(value) || !isValue(whole))
            values.push_back(value);
        else
            values.back() = whole;
    }
    return values;
}

std::string faultOfList(std::string_view text, Type type) {
    const std::vector<std::string_view> values = writtenList(text, type);
    const std::size_t comma = values.size() == 1 ? values[0].find(',') : text.npos;
    const bool isClear = !isNumeric(type) || comma == text.npos || text.find(';') != text.npos ||
                         isNull(writtenValue(values[0], type));
    if (isClear) return {};
    const std::string one(values[0]);
    return " Write \"" + one.substr(0, comma) + "; " + one.substr(comma + 1) + "\" for two values, and \"" +
           one + ";\" for one.";
}

std::string inExpression(const Value& value, Type type) {
    if (isNumeric(type)) return plainText(value);
    const std::string quoted = '"' + escapeQuoted(plainText(value)) + '"';
    if (type == Type::Date) return "date(" + quoted + ')';
    if (type == Type::Time) return "time(" + quoted + ')';
    if (type == Type::DateTime) return "datetime(" + quoted + ')';
    return quoted;
}

namespace {

// A separator has three digits behind it, or two where another one follows: "1.5" isn't fifteen anywhere.
bool isGrouping(std::string_view text, std::size_t at) {
    const char separator = formatSettings().thousandsSeparator;
    if (at == 0 || text[at] != separator) return false;
    const auto begin = text.begin() + static_cast<std::ptrdiff_t>(at) + 1;
    const auto end = std::find_if_not(begin, text.end(), ascii::isDigit);
    return end - begin == 3 || (end - begin == 2 && end != text.end() && *end == separator);
}

}  // namespace

Value parseNumber(std::string_view written) {
    const std::string signs = withPlainSigns(written);
    const std::string_view text = ascii::trimmed(signs);
    if (text.empty()) return {};
    const auto point = text.find(formatSettings().decimalPoint);
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool grouping = i < point && isGrouping(text, i);
        if (i == point)
            plain += '.';
        else if (!grouping && text[i] != '.')
            plain += text[i];
        else if (!grouping)
            return {};
    }
    return numberFromPlainText(plain);
}

namespace {

Value numberAs(Type type, const Value& number) {
    if (type == Type::Long || type == Type::UnsignedLong) return roundTo(number, 0);
    if (type == Type::Decimal || isNull(number)) return number;
    return toDouble(number).value_or(0);
}

}  // namespace

Value parseValue(std::string_view text, Type type, std::string_view picture) {
    if (isNumeric(type)) return numberAs(type, parseNumber(text));
    DateTime moment;
    const auto reads = [&](DateTimeKind kind) {
        return parseDateTime(text, kind, moment, picture) == DateTimeError::None;
    };
    if (type == Type::Date) return reads(DateTimeKind::Date) ? Value(moment.date) : Value();
    if (type == Type::Time) return reads(DateTimeKind::Time) ? Value(moment.time) : Value();
    if (type == Type::DateTime) return reads(DateTimeKind::DateTime) ? Value(moment) : Value();
    return std::string(text);
}

// As in Denmark; elsewhere "25.30" is a number.
static bool partsTimesByPoints() {
    return displayText(Time()).find(':') == std::string::npos;
}

Value writtenLength(std::string_view written) {
    constexpr std::size_t kMostHours = 3;  // digits
    const std::string signs = withPlainSigns(written);
    std::string_view text = ascii::trimmed(signs);
    const bool isNegative = text.starts_with('-');
    text.remove_prefix(isNegative);
    const std::size_t hours = std::min(text.find_first_not_of("0123456789"), text.size());
    const std::string_view behind = text.substr(hours);
    const bool isParted = behind.starts_with(':') || (behind.starts_with('.') && partsTimesByPoints());
    if (!hours || hours > kMostHours || !isParted) return {};
    const Value rest = parseValue("00" + std::string(behind), Type::Time);
    if (isNull(rest)) return {};
    constexpr std::int64_t kHour = 3'600'000'000;
    const std::int64_t length = std::atoi(text.data()) * kHour + microsecondsOf(std::get<Time>(rest));
    return timeAfter(isNegative ? -length : length);
}

Value storedValue(std::string_view stored, Type type) {
    const Value number = isNumeric(type) ? numberFromPlainText(stored) : Value();
    if (!isNull(number)) return numberAs(type, number);
    const Value value = parseValue(stored, type);
    return isNull(value) && type == Type::Time ? writtenLength(stored) : value;
}

std::string localText(std::string_view stored, Type type) {
    std::string text(stored);
    if (isNumeric(type)) {
        if (!isNull(numberFromPlainText(stored)))
            std::ranges::replace(text, '.', formatSettings().decimalPoint);
        return text;
    }
    const Value value = parseValue(stored, type);
    if (isNull(value)) return text;
    // The user's way can leave out the century or the seconds.
    std::string shown = displayText(value);
    return compare(writtenValue(shown, type), value) == std::strong_ordering::equal ? shown
                                                                                    : plainText(value);
}

std::string storedText(std::string_view typed, Type type) {
    // With the decimals that were typed.
    const Value value = meantValue(typed, isNumeric(type) ? Type::Decimal : type, {});
    return isNull(value) ? std::string(typed) : plainText(value);
}

std::string storedNumber(std::string_view typed) {
    std::string number = storedText(ascii::trimmed(typed), Type::Number);
    std::ranges::replace(number, ',', '.');
    return number;
}

}  // namespace zve
