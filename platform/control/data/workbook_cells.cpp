#include "control/data/workbook_cells.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "ascii/ascii.h"
#include "engine/format/calendar.h"
#include "runtime/xml/characters.h"

namespace control {
namespace {

constexpr std::int64_t kMicrosecondsInDay = 86'400'000'000;

// The character that is written there as "_x0001_", if there is one.
constexpr std::size_t kCodeLength = 7;
std::optional<char32_t> CodeAt(std::string_view text) {
    if (text.size() < kCodeLength || !text.starts_with("_x") || text[kCodeLength - 1] != '_')
        return std::nullopt;
    unsigned code = 0;
    const char* const end = text.data() + kCodeLength - 1;
    return std::from_chars(text.data() + 2, end, code, 16).ptr == end ? std::optional<char32_t>(code)
                                                                      : std::nullopt;
}

}  // namespace

std::string NameOfCell(std::size_t column, long row) {
    constexpr std::size_t kLetters = 26;
    std::string name = std::to_string(row);
    for (; column > 0; column = (column - 1) / kLetters)
        name.insert(0, 1, static_cast<char>('A' + (column - 1) % kLetters));
    return name;
}

std::optional<double> WorkbookDays(const zve::Value& value) {
    const auto* date = std::get_if<zve::Date>(&value);
    const auto* time = std::get_if<zve::Time>(&value);
    if (const auto* both = std::get_if<zve::DateTime>(&value)) date = &both->date, time = &both->time;
    if (date && *date < zve::Date{1900, 3, 1}) return std::nullopt;
    if (!date && !time) return std::nullopt;
    if (!date && !zve::isOfDay(*time))
        return static_cast<double>(zve::microsecondsOf(*time)) / static_cast<double>(kMicrosecondsInDay);
    const long whole = date ? zve::dayNumber(*date) - zve::dayNumber(kOwnClock.begins) : 0;
    const double days = static_cast<double>(whole) + (time ? static_cast<double>(zve::microsecondsOf(*time)) /
                                                                 static_cast<double>(kMicrosecondsInDay)
                                                           : 0);
    const std::optional<zve::DateTime> read = MomentOfWorkbook(days, kOwnClock);
    const bool isSame = read && (!date || read->date == *date) && (!time || read->time == *time);
    return isSame ? std::optional(days) : std::nullopt;
}

std::optional<zve::DateTime> MomentOfWorkbook(double days, const WorkbookClock& clock) {
    constexpr double kMost = 1e7;
    if (!(std::abs(days) < kMost)) return std::nullopt;
    const std::int64_t day = kMicrosecondsInDay / clock.finest;
    std::int64_t moment = std::llround(static_cast<long double>(days) * day);
    // The last moment of a day isn't the next day yet, unless only the number's last digit is missing.
    const double next = std::ceil(days);
    const double noise =
        std::max(next - std::nextafter(next, days), 0.5 / static_cast<double>(kMicrosecondsInDay));
    if (moment == std::llround(static_cast<long double>(next) * day) && next - days > noise) --moment;
    const std::int64_t inDay = (moment % day + day) % day;
    std::int64_t whole = (moment - inDay) / day;
    constexpr int kFalseLeapDay = 60;
    if (clock.hasFalseLeapDay && whole >= 1 && whole < kFalseLeapDay) ++whole;
    const auto date = zve::dateFromDayNumber(zve::dayNumber(clock.begins) + whole);
    if (!date) return std::nullopt;
    return zve::DateTime{*date, zve::timeAfter(inDay * clock.finest)};
}

std::optional<std::string> LengthOfWorkbook(double days, const WorkbookClock& clock) {
    const std::optional<zve::DateTime> end = MomentOfWorkbook(std::abs(days), {.finest = clock.finest});
    if (!end) return std::nullopt;
    constexpr long kHoursInDay = 24;
    const long wholeDays = zve::dayNumber(end->date) - zve::dayNumber(WorkbookClock().begins);
    const bool isNegative = days < 0 && (wholeDays || end->time != zve::Time());
    const std::string inDay = zve::plainText(end->time);
    const std::size_t minutes = inDay.find(':');
    const std::string hours =
        wholeDays ? std::to_string(wholeDays * kHoursInDay + end->time.hour) : inDay.substr(0, minutes);
    return (isNegative ? "-" : "") + hours + inDay.substr(minutes);
}

namespace {

// "[h]" and "[mm]", but not "[Magenta]".
bool IsLengthOfTime(std::string_view bracket) {
    const std::string_view unit = bracket.substr(1, bracket.find(']') - 1);
    return !unit.empty() && std::string_view("hms").find(ascii::toLower(unit[0])) != unit.npos &&
           std::ranges::all_of(unit, [&](char c) { return ascii::toLower(c) == ascii::toLower(unit[0]); });
}

}  // namespace

ShownMoment ShownByFormat(std::string_view code) {
    bool hasDate = false, hasTime = false, hasMonth = false;  // or minutes, beside hours and seconds
    for (std::size_t i = 0; i < code.size() && code[i] != ';'; ++i) {
        const char c = ascii::toLower(code[i]);
        if (c == '"')
            i = std::min(code.find('"', i + 1), code.size());
        else if (c == '\\' || c == '_' || c == '*')
            ++i;
        else if (c == '[' && IsLengthOfTime(code.substr(i)))
            return {zve::Type::Time, true};
        else if (c == '[')
            i = std::min(code.find(']', i), code.size());
        else if (code.substr(i, 7) == "General")
            return {};
        hasDate |= c == 'd' || c == 'y';
        hasTime |= c == 'h' || c == 's';
        hasMonth |= c == 'm';
    }
    if (hasDate || (hasMonth && !hasTime)) return {hasTime ? zve::Type::DateTime : zve::Type::Date};
    return {hasTime ? zve::Type::Time : zve::Type::None};
}

ShownMoment ShownByFormat(int number) {
    const auto isBetween = [&](int first, int last) { return number >= first && number <= last; };
    if (number == 22) return {zve::Type::DateTime};
    if (isBetween(14, 17) || isBetween(27, 31) || isBetween(50, 58) || number == 36) return {zve::Type::Date};
    const bool isTime = isBetween(18, 21) || isBetween(32, 35) || isBetween(45, 47);
    return {isTime ? zve::Type::Time : zve::Type::None, number == 46};
}

bool ShowsLeadingZeros(std::string_view code) {
    return code.size() > 1 && code.find_first_not_of('0') == code.npos;
}

std::string WorkbookText(std::string_view content) {
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string text;
    for (std::size_t i = 0; i < content.size(); ++i) {
        const auto byte = static_cast<unsigned char>(content[i]);
        if (content.substr(i).starts_with("\r\n")) continue;  // lines end with the second alone
        const bool isControl = byte < ' ' && byte != '\t' && byte != '\n';
        if (isControl || CodeAt(content.substr(i)))
            text.append("_x00").append({kDigits[byte >> 4], kDigits[byte & 15], '_'});
        else
            text += content[i];
    }
    return text;
}

std::string TextOfWorkbook(std::string_view written) {
    std::string text;
    while (!written.empty()) {
        const std::optional<char32_t> code = CodeAt(written);
        // Half of a letter is none.
        const bool isLetter = code && (*code < 0xD800 || *code >= 0xE000);
        if (isLetter)
            kxxml::appendCharacter(text, *code);
        else
            text += written.front();
        written.remove_prefix(isLetter ? kCodeLength : 1);
    }
    return text;
}

}  // namespace control
