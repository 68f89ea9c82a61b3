#include "engine/expression/functions.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/expression/program.h"
#include "engine/expression/request.h"
#include "engine/expression/text_functions.h"
#include "engine/format/calendar.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

using Call = const FunctionCall&;

const std::string& text(Call call, std::size_t index) {
    return std::get<std::string>(call.arguments[index]);
}
double number(Call call, std::size_t index) {
    return toDouble(call.arguments[index]).value_or(0);
}

// Counts and positions: anything beyond the range means the same as its end.
long whole(Call call, std::size_t index, long otherwise = 0) {
    if (index >= call.arguments.size()) return otherwise;
    constexpr double kMost = 1e15;
    return static_cast<long>(std::clamp(std::trunc(number(call, index)), -kMost, kMost));
}

Date date(const Value& value) {
    if (const auto* both = std::get_if<DateTime>(&value)) return both->date;
    return std::get<Date>(value);
}

Time time(const Value& value) {
    if (const auto* both = std::get_if<DateTime>(&value)) return both->time;
    return std::get<Time>(value);
}

Value finite(double value) {
    return std::isfinite(value) ? Value(value) : Value();
}

constexpr std::int64_t kSecond = 1'000'000, kMinute = 60 * kSecond, kDay = 24 * 60 * kMinute;

// In microseconds, a day at most.
std::int64_t seconds(Call call, std::size_t index) {
    constexpr double kMost = kDay / kSecond;
    return std::llround(std::clamp(number(call, index), -kMost, kMost) * kSecond);
}

// Days only count where both sides have one.
Value secondsAfter(Call call) {
    const auto *from = std::get_if<DateTime>(&call.arguments[0]),
               *to = std::get_if<DateTime>(&call.arguments[1]);
    const std::int64_t days = from && to ? dayNumber(to->date) - dayNumber(from->date) : 0;
    return divide(
        days * kDay + microsecondsOf(time(call.arguments[1])) - microsecondsOf(time(call.arguments[0])),
        kSecond);
}

Value convert(Call call, Type type) {
    const Value& value = call.arguments[0];
    if (const auto* string = std::get_if<std::string>(&value)) {
        const Value read = parseValue(*string, type);
        return isNull(read) && type == Type::Time ? writtenLength(*string) : read;
    }
    const bool moment = std::holds_alternative<DateTime>(value);
    if (type == Type::Date && (moment || std::holds_alternative<Date>(value))) return date(value);
    if (type == Type::Time && (moment || std::holds_alternative<Time>(value))) return time(value);
    if (type == Type::DateTime && moment) return value;
    if (type == Type::DateTime && std::holds_alternative<Date>(value)) return DateTime{date(value), {}};
    if (type == Type::Number) return toDouble(value) ? value : Value();
    if (type == Type::Long) return truncateTo(value, 0);
    if (type == Type::Real && toDouble(value)) return *toDouble(value);
    return {};
}

Value makeDate(Call call) {
    const long year = whole(call, 0), month = whole(call, 1), day = whole(call, 2);
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 ||
        day > daysInMonth(static_cast<int>(year), static_cast<int>(month)))
        return {};
    return Date{static_cast<std::int16_t>(year), static_cast<std::uint8_t>(month),
                static_cast<std::uint8_t>(day)};
}

Value makeTime(Call call) {
    const long hour = whole(call, 0), minute = whole(call, 1), second = whole(call, 2);
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return {};
    return timeAfter((hour * 60 + minute) * kMinute + std::clamp(seconds(call, 2), 0L, kMinute - 1));
}

Value momentAfter(const Date& day, std::int64_t microseconds) {
    const std::int64_t inDay = (microseconds % kDay + kDay) % kDay;
    const auto date = dateFromDayNumber(dayNumber(day) + (microseconds - inDay) / kDay);
    return date ? Value(DateTime{*date, timeAfter(inDay)}) : Value();
}

Value relativeDate(Call call) {
    const auto moved = dateFromDayNumber(dayNumber(date(call.arguments[0])) + whole(call, 1));
    return moved ? Value(*moved) : Value();
}

Value relativeTime(Call call) {
    const Time from = time(call.arguments[0]);
    const std::int64_t moved = microsecondsOf(from) + seconds(call, 1);
    if (!isOfDay(from)) return timeAfter(moved);
    return timeAfter(moved < kDay ? std::max(moved, std::int64_t{0}) : kDay - kSecond);
}

Value replaceAll(Call call) {
    const std::string &from = text(call, 0), &old = text(call, 1), &by = text(call, 2);
    if (old.empty()) return from;
    std::string result;
    std::size_t at = 0;
    for (auto found = from.find(old); found != std::string::npos; found = from.find(old, at)) {
        result.append(from, at, found - at).append(by);
        at = found + old.size();
        if (result.size() > kLongestText) return {};
    }
    return result.append(from, at);
}

Value lastCharacters(Call call) {
    const long count = whole(call, 1);
    return middle(text(call, 0), std::max(1L, length(text(call, 0)) - count + 1), count);
}

Value floorOf(Call call) {
    const Value whole = truncateTo(call.arguments[0], 0);
    return compareResults(whole, call.arguments[0]) == std::strong_ordering::greater
               ? subtract(whole, std::int64_t{1})
               : whole;
}

Value ceilingOf(Call call) {
    const Value whole = truncateTo(call.arguments[0], 0);
    return compareResults(whole, call.arguments[0]) == std::strong_ordering::less
               ? add(whole, std::int64_t{1})
               : whole;
}

int digits(Call call) {
    return static_cast<int>(std::clamp(whole(call, 1), -30L, 30L));
}

Value color(Call call) {
    std::int64_t result = 0;
    for (std::size_t i = 0; i < 3; ++i) result |= std::clamp(whole(call, i), 0L, 255L) << (8 * i);
    return result;
}

Value integer(long value) {
    return std::int64_t{value};
}

using enum Type;
constexpr auto kNull = Function::TakesNull;
constexpr auto kChanges = Function::ChangesByItself;
constexpr auto kCounts = Function::CountsRows;

// A name may have several rows; the first whose arguments fit is taken.
constexpr Function kFunctions[] = {
    {"abs", "n", None, "number",
     [](Call c) { return number(c, 0) < 0 ? negate(c.arguments[0]) : c.arguments[0]; }},
    {"ceiling", "n", None, "number", ceilingOf},
    {"date", "s", Date, "text", [](Call c) { return convert(c, Date); }},
    {"date", "d", Date, "", [](Call c) { return convert(c, Date); }},
    {"date", "nnn", Date, "", makeDate},
    {"dateTime", "s", DateTime, "text", [](Call c) { return convert(c, DateTime); }},
    {"dateTime", "d", DateTime, "", [](Call c) { return convert(c, DateTime); }},
    {"dateTime", "dt", DateTime, "",
     [](Call c) { return momentAfter(date(c.arguments[0]), microsecondsOf(time(c.arguments[1]))); }},
    {"day", "d", Long, "date", [](Call c) { return integer(date(c.arguments[0]).day); }},
    {"dayName", "d", String, "date",
     [](Call c) {
         return Value(kEnglishNames.days[static_cast<std::size_t>(dayOfWeek(date(c.arguments[0])) - 1)]);
     }},
    {"dayNumber", "d", Long, "date", [](Call c) { return integer(dayOfWeek(date(c.arguments[0]))); }},
    {"daysAfter", "dd", Long, "date1,date2",
     [](Call c) { return integer(dayNumber(date(c.arguments[1])) - dayNumber(date(c.arguments[0]))); }},
    {"exp", "n", Number, "number", [](Call c) { return finite(std::exp(number(c, 0))); }},
    {"getRow", "", Long, "", [](Call c) { return integer(c.row); }},
    {"getText", "", String, "", [](Call c) { return Value(c.rows.editText()); }, kChanges},
    {"hour", "t", Long, "time", [](Call c) { return integer(time(c.arguments[0]).hour); }},
    {"int", "n", None, "number", floorOf},
    {"isDate", "s", Boolean, "text", [](Call c) { return Value(!isNull(convert(c, Date))); }},
    {"isNull", "x", Boolean, "value", [](Call c) { return Value(isNull(c.arguments[0])); }, kNull},
    {"isNumber", "s", Boolean, "text", [](Call c) { return Value(!isNull(parseNumber(text(c, 0)))); }},
    {"isTime", "s", Boolean, "text", [](Call c) { return Value(!isNull(parseValue(text(c, 0), Time))); }},
    {"left", "sn", String, "text,length", [](Call c) { return Value(middle(text(c, 0), 1, whole(c, 1))); }},
    {"leftTrim", "s", String, "text",
     [](Call c) { return Value(std::string(trimmed(text(c, 0), true, false))); }},
    {"len", "s", Long, "text", [](Call c) { return integer(length(text(c, 0))); }},
    {"log", "n", Number, "number", [](Call c) { return finite(std::log(number(c, 0))); }},
    {"long", "s", Long, "text", [](Call c) { return convert(c, Long); }},
    {"long", "n", Long, "", [](Call c) { return convert(c, Long); }},
    {"lower", "s", String, "text", [](Call c) { return Value(inSmallLetters(text(c, 0))); }},
    {"mid", "sn?n", String, "text,start,length",
     [](Call c) { return Value(middle(text(c, 0), whole(c, 1), whole(c, 2, 1L << 40))); }},
    {"minute", "t", Long, "time", [](Call c) { return integer(time(c.arguments[0]).minute); }},
    {"mod", "nn", None, "number,divisor", [](Call c) { return remainder(c.arguments[0], c.arguments[1]); }},
    {"month", "d", Long, "date", [](Call c) { return integer(date(c.arguments[0]).month); }},
    {"now", "", Time, "", [](Call c) { return Value(c.rows.now().time); }, kChanges},
    {"number", "s", Number, "text", [](Call c) { return parseNumber(text(c, 0)); }},
    {"number", "n", None, "", [](Call c) { return convert(c, Number); }},
    // Says how a graph shows its argument, and changes nothing.
    {"overlay", "x", None, "value", [](Call c) { return c.arguments[0]; }, kNull},
    {"page", "", Long, "", [](Call c) { return integer(c.rows.pagePosition(c.row).page); }, kChanges},
    {"pageAcross", "", Long, "", [](Call c) { return integer(c.rows.pagePosition(c.row).pageAcross); },
     kChanges},
    {"pageCount", "", Long, "", [](Call c) { return integer(c.rows.pagePosition(c.row).pageCount); },
     kChanges},
    {"pageCountAcross", "", Long, "",
     [](Call c) { return integer(c.rows.pagePosition(c.row).pageCountAcross); }, kChanges},
    {"pos", "ss?n", Long, "text,wanted,start",
     [](Call c) { return integer(position(text(c, 0), text(c, 1), whole(c, 2, 1))); }},
    {"real", "s", Real, "text", [](Call c) { return convert(c, Real); }},
    {"real", "n", Real, "", [](Call c) { return convert(c, Real); }},
    {"relativeDate", "dn", Date, "date,days", relativeDate},
    {"relativeTime", "tn", Time, "time,seconds", relativeTime},
    {"replace", "sss", String, "text,old,new", replaceAll},
    {"rgb", "nnn", Long, "red,green,blue", color},
    {"right", "sn", String, "text,length", lastCharacters},
    {"rightTrim", "s", String, "text",
     [](Call c) { return Value(std::string(trimmed(text(c, 0), false, true))); }},
    {"round", "nn", None, "number,digits", [](Call c) { return roundTo(c.arguments[0], digits(c)); }},
    {"rowCount", "", Long, "", [](Call c) { return integer(c.rows.rowCount()); }, kCounts},
    {"second", "t", Long, "time", [](Call c) { return integer(time(c.arguments[0]).second); }},
    {"secondsAfter", "tt", Number, "time1,time2", secondsAfter},
    {"sqrt", "n", Number, "number", [](Call c) { return finite(std::sqrt(number(c, 0))); }},
    {"string", "x?s", String, "value,format",
     [](Call c) {
         return Value(c.arguments.size() < 2 ? displayText(c.arguments[0])
                                             : show(c.arguments[0], text(c, 1), typeOf(c.arguments[0])).text);
     }},
    {"time", "s", Time, "text", [](Call c) { return convert(c, Time); }},
    {"time", "t", Time, "", [](Call c) { return convert(c, Time); }},
    {"time", "nnn", Time, "", makeTime},
    {"today", "", Date, "", [](Call c) { return Value(c.rows.now().date); }, kChanges},
    {"trim", "s", String, "text", [](Call c) { return Value(std::string(trimmed(text(c, 0), true, true))); }},
    {"truncate", "nn", None, "number,digits", [](Call c) { return truncateTo(c.arguments[0], digits(c)); }},
    {"upper", "s", String, "text", [](Call c) { return Value(upperCase(text(c, 0))); }},
    {"year", "d", Long, "date", [](Call c) { return integer(date(c.arguments[0]).year); }},
};

constexpr AggregateFunction kAggregates[] = {
    {"avg", AggregateKind::Average, true},
    {"count", AggregateKind::Count, false},
    {"first", AggregateKind::First, false},
    {"last", AggregateKind::Last, false},
    {"max", AggregateKind::Maximum, false},
    {"median", AggregateKind::Median, true},
    {"min", AggregateKind::Minimum, false},
    {"mode", AggregateKind::Mode, false},
    {"stdev", AggregateKind::Deviation, true},
    {"stdevp", AggregateKind::PopulationDeviation, true},
    {"sum", AggregateKind::Sum, true},
    {"var", AggregateKind::Variance, true},
    {"varp", AggregateKind::PopulationVariance, true},
};

}  // namespace

std::span<const Function> functions() {
    return kFunctions;
}
std::span<const AggregateFunction> aggregateFunctions() {
    return kAggregates;
}

}  // namespace zve

// ---- For people who look for one

void zveFillFunctionList(const std::function<void(const std::string&)>& add, int selector) {
    constexpr int kCrosstabSelector = -3;
    const std::string range = selector > 0                    ? "group " + std::to_string(selector)
                              : selector == kCrosstabSelector ? "crosstab"
                                                              : "all";
    std::vector<std::string> texts = {"if(#condition,value,value)",
                                      "case(#value when value then result else result)"};
    for (const auto& aggregate : zve::aggregateFunctions())
        texts.push_back(std::string(aggregate.name) + "(#value for " + range + ")");
    std::string_view previous;
    for (const auto& function : zve::functions()) {
        if (function.name == previous) continue;  // the first form of a function stands for all
        previous = function.name;
        const bool several = function.hint.find(',') != std::string_view::npos;
        texts.push_back(std::string(function.name) + (several ? "(#" : "(") + std::string(function.hint) +
                        ")");
    }
    std::sort(texts.begin(), texts.end());
    for (const auto& text : texts) add(text);
}
