#include "engine/rows/column.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>

#include "ascii/ascii.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/format/noise.h"
#include "engine/format/written_value.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

constexpr std::int64_t kDay = 86'400'000'000;

constexpr std::size_t kLatest = 256;

// By its length and both its ends: reading all of a long text would take longer than keeping it twice.
std::size_t placeOf(std::string_view text) {
    std::uint64_t first = 0, last = 0;
    const std::size_t length = std::min(text.size(), sizeof first);
    text.copy(reinterpret_cast<char*>(&first), length);
    text.copy(reinterpret_cast<char*>(&last), length, text.size() - length);
    return ((first ^ std::rotl(last, 7) ^ text.size()) * 0x9E3779B97F4A7C15) >> 56;
}

// -1 when there is anything but digits.
int numberAt(std::string_view text, std::size_t at, std::size_t count) {
    int number = 0;
    for (std::size_t i = at; i < at + count; ++i) {
        if (text[i] < '0' || text[i] > '9') return -1;
        number = number * 10 + text[i] - '0';
    }
    return number;
}

// What databases send; any other form goes the long way.
bool readPlainDate(std::string_view text, Date& date) {
    if (text.size() != 10 || text[4] != '-' || text[7] != '-') return false;
    const int year = numberAt(text, 0, 4), month = numberAt(text, 5, 2), day = numberAt(text, 8, 2);
    if (year < 1 || month < 1 || day < 1) return false;
    date = {static_cast<std::int16_t>(year), static_cast<std::uint8_t>(month),
            static_cast<std::uint8_t>(day)};
    return isValid(date);
}

// "13:05", "13:05:07", "13:05:07.123456"
bool readPlainTime(std::string_view text, Time& time) {
    constexpr std::size_t kMinutes = 5, kSeconds = 8;
    const bool hasSeconds = text.size() >= kSeconds;
    if ((!hasSeconds && text.size() != kMinutes) || text[2] != ':' || (hasSeconds && text[5] != ':'))
        return false;
    const int hour = numberAt(text, 0, 2), minute = numberAt(text, 3, 2);
    const int second = hasSeconds ? numberAt(text, 6, 2) : 0;
    std::string digits(text.substr(std::min(kSeconds, text.size())));
    const bool hasFraction = !digits.empty();
    if (hasFraction && digits[0] != '.') return false;
    digits.resize(7, '0');
    const int fraction = hasFraction ? numberAt(digits, 1, 6) : 0;
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || fraction < 0)
        return false;
    time = {static_cast<std::int16_t>(hour), static_cast<std::int8_t>(minute),
            static_cast<std::int8_t>(second), fraction};
    return true;
}

// As servers write them, also with noughts as a fraction: an update has to find the value again.
Value plainLength(std::string_view text) {
    constexpr std::size_t kSeconds = 8;  // "30:15:00"
    const Value length = text.size() < kSeconds ? Value() : writtenLength(text);
    const auto withoutNoughts = [](std::string_view time) {
        return time.substr(0, time.find_last_not_of("0.") + 1);
    };
    return withoutNoughts(plainText(length)) == withoutNoughts(text) ? length : Value();
}

// Minutes of "Z" and "+02:00", which are taken off the end of the text.
std::optional<int> readZone(std::string_view& text) {
    const std::size_t begin = std::min(text.find_first_of("Zz+-"), text.size());
    const std::string_view zone = text.substr(begin);
    text = text.substr(0, begin);
    if (zone.size() < 2) return zone == "+" || zone == "-" ? std::nullopt : std::optional(0);
    if (zone.size() != 6 || zone[3] != ':') return std::nullopt;
    const int hours = numberAt(zone, 1, 2), minutes = numberAt(zone, 4, 2);
    if (hours < 0 || minutes < 0) return std::nullopt;
    return (zone[0] == '-' ? -1 : 1) * (hours * 60 + minutes);
}

// Of a moment in another zone the one in Greenwich, as SQLite itself counts. Null: the text has another form.
Value plainMoment(std::string_view text) {
    constexpr std::size_t kDate = 10;
    constexpr std::int64_t kMinute = 60'000'000;
    DateTime moment;
    if (readPlainTime(text, moment.time)) return moment.time;
    if (!readPlainDate(text.substr(0, kDate), moment.date)) return plainLength(text);
    if (text.size() == kDate) return moment.date;
    if (text[kDate] != ' ' && text[kDate] != 'T') return {};
    text.remove_prefix(kDate + 1);
    const auto zone = readZone(text);
    if (!zone || !readPlainTime(text, moment.time)) return {};
    if (!*zone) return moment;
    const std::int64_t number = dayNumber(moment.date) * kDay + microsecondsOf(moment.time) - *zone * kMinute;
    const auto date = number < 0 ? std::nullopt : dateFromDayNumber(number / kDay);
    return date ? Value(DateTime{*date, timeAfter(number % kDay)}) : Value();
}

std::uint64_t wordOf(std::int64_t number) {
    return static_cast<std::uint64_t>(number);
}

// Computations with doubles leave noise: such a number has more digits than a double can hold, and shows
// without them.
bool hasNoise(double number) {
    const std::string text = plainText(number);
    const std::size_t first = std::min(text.find_first_of("123456789"), text.size());
    const std::size_t end = std::min(text.find('e'), text.size());
    const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
    return first < end && std::count_if(text.begin() + static_cast<std::ptrdiff_t>(first),
                                        text.begin() + static_cast<std::ptrdiff_t>(end),
                                        isDigit) > std::numeric_limits<double>::digits10;
}

Value decimalFrom(std::int64_t units, int decimals) {
    while (decimals && units % 10 == 0) {
        units /= 10;
        --decimals;
    }
    return decimals ? Value(Decimal{units, static_cast<std::uint8_t>(decimals)}) : Value(units);
}

// The decimal that a database keeps as a double. Of a long number the last digits may be the column's own.
Value withDecimals(double number, int decimals) {
    const bool takesAny = decimals > std::numeric_limits<double>::digits10;
    // Most numbers are short, and far from the middle between two others: their noise doesn't matter.
    constexpr double kShort = 1e10, kMiddle = 0.49;
    const double units = number * std::pow(10.0, decimals), whole = std::round(units);
    if (!takesAny && std::fabs(units) < kShort && std::fabs(units - whole) < kMiddle)
        return decimalFrom(static_cast<std::int64_t>(whole), decimals);
    const double clean = withoutNoise(number);
    const bool areOwn =
        takesAny ? !isMuchShorter(clean, number) : std::fabs(clean - number) >= std::pow(10.0, -decimals) / 2;
    return decimalOf(toDouble(roundTo(areOwn ? decimalOf(number) : Value(clean), decimals)).value_or(0));
}

// Spreadsheets count with noise behind the fifteenth digit; whatever else is cut off was meant.
bool losesDigits(const Value& value, const Value& kept) {
    if (compare(value, kept) == std::strong_ordering::equal) return false;
    const double number = withDigits(toDouble(value).value_or(0), std::numeric_limits<double>::digits10);
    return compare(decimalOf(number), kept) != std::strong_ordering::equal;
}

}  // namespace

bool Column::holdsTexts() const {
    return type_ == Type::String || type_ == Type::Timestamp || type_ == Type::Blob || type_ == Type::None ||
           type_ == Type::Boolean;
}

Column& Column::operator=(Column other) noexcept {
    type_ = other.type_;
    decimals_ = other.decimals_;
    words_.swap(other.words_);
    marks_.swap(other.marks_);
    chunks_.swap(other.chunks_);
    latest_.swap(other.latest_);
    free_ = other.free_;
    end_ = other.end_;
    return *this;
}

Column Column::emptied() const {
    Column column(type_);
    column.decimals_ = decimals_;
    return column;
}

// Columns with few different texts cost almost nothing, and are quick to sort.
std::uint64_t& Column::latestLike(std::string_view text) {
    while (latest_.size() < std::min(kLatest, words_.size() + 1)) {
        // Each text has two places then, and is found in both.
        const std::vector<std::uint64_t> known = latest_.empty() ? std::vector<std::uint64_t>(1) : latest_;
        latest_.insert(latest_.end(), known.begin(), known.end());
    }
    return latest_[placeOf(text) % latest_.size()];
}

std::uint64_t Column::keep(std::string_view text) {
    std::uint64_t& latest = latestLike(text);
    if (latest && textAt(latest) == text) return latest;
    // Reports may hold thousands of others, of a few rows each.
    constexpr std::size_t kFirstChunk = 1 << 8, kLargestChunk = 1 << 18;
    const std::size_t need = sizeof(std::uint32_t) + text.size();
    if (static_cast<std::size_t>(end_ - free_) < need) {
        const std::size_t doublings = std::min<std::size_t>(chunks_.size(), 10);
        const std::size_t size = std::max(std::min(kFirstChunk << doublings, kLargestChunk), need);
        free_ = chunks_.emplace_back(std::make_shared_for_overwrite<char[]>(size)).get();
        end_ = free_ + size;
    }
    char* place = free_;
    const auto length = static_cast<std::uint32_t>(text.size());
    std::memcpy(place, &length, sizeof length);
    std::copy(text.begin(), text.end(), place + sizeof length);
    free_ += need;
    return latest = reinterpret_cast<std::uint64_t>(place);
}

std::string_view Column::textAt(std::uint64_t word) {
    const char* place = reinterpret_cast<const char*>(word);
    std::uint32_t length = 0;
    std::memcpy(&length, place, sizeof length);
    return {place + sizeof length, length};
}

std::string_view Column::text(std::size_t cell) const {
    return isNull(cell) || !holdsTexts() ? std::string_view() : textAt(words_[cell]);
}

std::strong_ordering Column::compare(std::size_t left, std::size_t right) const {
    if (isNull(left) || isNull(right)) return isNull(right) <=> isNull(left);
    if (words_[left] == words_[right] && marks_[left] == marks_[right]) return std::strong_ordering::equal;
    const bool isLeftStray = marks_[left] == kStray, isRightStray = marks_[right] == kStray;
    if (isLeftStray != isRightStray) return isLeftStray <=> isRightStray;
    if (isLeftStray) return compareInAlphabet(textAt(words_[left]), textAt(words_[right]));
    if (holdsTexts()) return compareInAlphabet(textAt(words_[left]), textAt(words_[right]));
    const bool haveOneScale =
        type_ == Type::Decimal && marks_[left] == marks_[right] && marks_[left] < kStray;
    const bool areWhole = type_ == Type::Long && marks_[left] == marks_[right] && marks_[left] != kWritten;
    if (isNumeric(type_) && !areWhole && !haveOneScale)
        return zve::compare(value(left), value(right)).value_or(std::strong_ordering::equal);
    return static_cast<std::int64_t>(words_[left]) <=> static_cast<std::int64_t>(words_[right]);
}

Value Column::value(std::size_t cell) const {
    const std::uint64_t word = words_[cell];
    const auto number = static_cast<std::int64_t>(word);
    if (isNull(cell)) return {};
    if (marks_[cell] == kStray) return std::string(textAt(word));
    switch (type_) {
        case Type::Number:
        case Type::Real:
            return std::bit_cast<double>(word);
        case Type::Decimal:
            if (marks_[cell] == kWritten) return numberFromPlainText(textAt(word));
            return marks_[cell] == kTooLong ? Value(std::bit_cast<double>(word))
                                            : Value(Decimal{number, marks_[cell]});
        case Type::Long:
        case Type::UnsignedLong:
            return marks_[cell] == kWritten ? numberFromPlainText(textAt(word)) : Value(number);
        case Type::Date:
            return *dateFromDayNumber(number);
        case Type::Time:
            return timeAfter(number);
        case Type::DateTime:
            return DateTime{*dateFromDayNumber(number / kDay), timeAfter(number % kDay)};
        default:
            return std::string(textAt(word));
    }
}

Value Column::rounded(const Value& value) const {
    return type_ == Type::Decimal && decimals_ && !zve::isNull(value) ? roundTo(value, *decimals_) : value;
}

std::optional<Value> Column::fitting(const Value& value) const {
    if (zve::isNull(value) || !isNumeric(type_)) return value;
    if (type_ == Type::Number || type_ == Type::Real) {
        const Value real = realOf(value);
        return zve::isNull(real) ? std::nullopt : std::optional(real);
    }
    const auto* real = std::get_if<double>(&value);
    const Value number = real ? decimalOf(*real) : value;
    if (std::holds_alternative<double>(number)) return std::nullopt;
    const bool isDecimal = type_ == Type::Decimal;
    if (isDecimal && decimals_ != 0) {
        const Value kept = rounded(number);
        return losesDigits(number, kept) ? std::nullopt : std::optional(kept);
    }
    const Value whole = roundTo(number, 0);
    const bool fits = isDecimal || std::holds_alternative<std::int64_t>(whole);
    return fits && !losesDigits(number, whole) ? std::optional(whole) : std::nullopt;
}

Column::Cell Column::packedDecimal(const Value& value) {
    Value number = settled(value);
    constexpr double kFarthest = 1e15;  // a longer one has lost its last digits already
    const auto* real = std::get_if<double>(&value);
    if (real && std::fabs(*real) < kFarthest) {
        // "decimal(0)" is also said of columns that take any number.
        const bool isComputed = hasNoise(*real);
        if (isComputed && decimals_.value_or(0) > 0)
            number = withDecimals(*real, *decimals_);
        else if (!isComputed)
            number = decimalOf(*real);
    }
    if (const auto* whole = std::get_if<std::int64_t>(&number)) return {wordOf(*whole), 0};
    if (const auto* kept = std::get_if<double>(&number))
        return {std::bit_cast<std::uint64_t>(*kept), kTooLong};
    const auto* decimal = std::get_if<Decimal>(&number);
    if (!decimal) return {};
    const auto units = static_cast<std::int64_t>(decimal->units);
    if (units == decimal->units) return {wordOf(units), decimal->scale};
    return {keep(plainText(*decimal)), kWritten};
}

Column::Cell Column::packedNumber(const Value& value) {
    if (type_ == Type::Decimal) return packedDecimal(value);
    if (type_ == Type::Long || type_ == Type::UnsignedLong) {
        const Value whole = roundTo(value, 0);
        const auto* number = std::get_if<std::int64_t>(&whole);
        const auto* real = std::get_if<double>(&whole);
        constexpr double kFarthest = 9.2e18;
        if (real && std::fabs(*real) < kFarthest) return {wordOf(static_cast<std::int64_t>(*real)), 0};
        return number ? Cell{wordOf(*number), 0} : Cell{};
    }
    const auto number = toDouble(value);
    return number ? Cell{std::bit_cast<std::uint64_t>(*number), 0} : Cell{};
}

Column::Cell Column::packedMoment(const Value& value) const {
    const auto* date = std::get_if<Date>(&value);
    const auto* time = std::get_if<Time>(&value);
    const auto* both = std::get_if<DateTime>(&value);
    if (both) date = &both->date, time = &both->time;
    if (type_ == Type::Time) return time ? Cell{wordOf(microsecondsOf(*time)), 0} : Cell{};
    if (!date) return {};
    if (type_ == Type::Date) return {wordOf(dayNumber(*date)), 0};
    return {wordOf(dayNumber(*date) * kDay + (time ? microsecondsOf(*time) : 0)), 0};
}

Column::Cell Column::packed(const Value& value) {
    if (zve::isNull(value)) return {};
    const auto* text = std::get_if<std::string>(&value);
    if (holdsTexts()) return {keep(text ? *text : plainText(value)), 0};
    if (isNumeric(type_)) return packedNumber(text ? numberFromPlainText(*text) : value);
    return text ? packedMomentIn(*text) : packedMoment(value);
}

Column::Cell Column::packedMomentIn(const std::string& text) const {
    const Cell cell = packedMoment(plainMoment(text));
    return cell.mark == kNull ? packedMoment(parseValue(text, type_)) : cell;
}

Column::Cell Column::stray(std::string_view text) {
    return ascii::trimmed(text).empty() ? Cell{} : Cell{keep(text), kStray};
}

// Databases may have 1.5 in a column of whole numbers. That is what shows and counts there.
Column::Cell Column::packedAgain(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) {
        const Cell cell = isNumeric(type_) ? packedAgain(numberFromPlainText(*text)) : packed(value);
        return cell.mark == kNull ? stray(*text) : cell;
    }
    const Cell cell = packed(value);
    const bool isWhole = type_ == Type::Long || type_ == Type::UnsignedLong;
    if (!isWhole || !toDouble(value)) return cell;
    const bool isSame = cell.mark != kNull && zve::compare(static_cast<std::int64_t>(cell.word), value) ==
                                                  std::strong_ordering::equal;
    return isSame ? cell : Cell{keep(plainText(value)), kWritten};
}

void Column::appendInteger(std::int64_t number) {
    if (type_ == Type::Long || type_ == Type::UnsignedLong || type_ == Type::Decimal)
        push({wordOf(number), 0});
    else
        push(holdsTexts() || isNumeric(type_) ? packed(number) : stray(plainText(number)));
}

void Column::appendReal(double number) {
    push(holdsTexts() || isNumeric(type_) ? packedAgain(number) : stray(plainText(number)));
}

void Column::appendText(std::string_view text) {
    if (holdsTexts()) {
        push({keep(text), 0});
        return;
    }
    const Cell cell =
        isNumeric(type_) ? packedAgain(numberFromPlainText(text)) : packedMoment(plainMoment(text));
    push(cell.mark == kNull ? stray(text) : cell);
}

}  // namespace zve
