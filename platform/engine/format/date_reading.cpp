#include "engine/format/date_reading.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string>
#include <vector>

#include "ascii/ascii.h"
#include "engine/format/date_order.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/moment_parts.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

using ascii::isDigit;
using Field = DatePicture::Field;

bool isLetter(char c) {
    return (c & 0x80) || std::isalpha(static_cast<unsigned char>(c));
}

class Reader {
  public:
    explicit Reader(std::string_view text) : text_(text) { skip(" \t\r\n"); }

    bool atEnd() const { return text_.empty(); }
    std::string_view rest() const { return text_; }
    char peek() const { return text_.empty() ? '\0' : text_.front(); }
    void skip(std::string_view characters) {
        text_.remove_prefix(std::min(text_.find_first_not_of(characters), text_.size()));
    }
    bool take(char c) {
        if (peek() != c) return false;
        text_.remove_prefix(1);
        return true;
    }
    template <class Belongs>
    std::string_view word(const Belongs& belongs) {
        const auto end = std::find_if_not(text_.begin(), text_.end(), belongs);
        const auto result = text_.substr(0, static_cast<std::size_t>(end - text_.begin()));
        text_.remove_prefix(result.size());
        return result;
    }
    // A number of up to five digits, which is more than any part of a date or time has.
    std::optional<int> number() {
        const auto digits = word(isDigit);
        if (digits.empty() || digits.size() > 5) return std::nullopt;
        return std::atoi(std::string(digits).c_str());
    }

  private:
    std::string_view text_;
};

// In the user's language, else in English, from three letters on.
int monthFromName(std::string_view word) {
    const std::string name = asLookedFor(word);
    const auto placeIn = [](const DateNames::Months& months, const auto& isMeant) {
        const auto found = std::ranges::find_if(months, isMeant);
        return found == months.end() ? 0 : static_cast<int>(found - months.begin()) + 1;
    };
    const auto isWhole = [&](std::string_view month) {
        if (month.ends_with('.')) month.remove_suffix(1);
        return asLookedFor(month) == name;
    };
    const DateNames& own = formatSettings().names;
    for (const DateNames::Months* months : {&own.months, &own.monthsAlone, &own.shortMonths})
        if (const int month = placeIn(*months, isWhole)) return month;
    if (name.size() < 3) return 0;
    return placeIn(kEnglishNames.months,
                   [&](const std::string& month) { return lowerCase(month).starts_with(name); });
}

bool isNearer(const Date& date, const Date& other) {
    const long today = dayNumber(currentDateTime().date);
    return std::abs(dayNumber(date) - today) < std::abs(dayNumber(other) - today);
}

// In the first order that makes a date of it. Where another one makes a date that is nearer, or differs in
// day and month only, nobody could tell which is meant; nor where it's any other date of a second habit.
DateTimeError dateIn(const DateOrders& orders, const std::array<int, 3>& parts,
                     const std::array<std::size_t, 3>& digits, Date& date) {
    const std::string* found = nullptr;
    DateTimeError fault = orders.all.empty() ? DateTimeError::Year : DateTimeError::None;
    for (const std::string& order : orders.all) {
        int year = 0, month = 0, day = 0;
        for (std::size_t i = 0; i < parts.size(); ++i) {
            if (order[i] == 'y') year = fullYear(parts[i], digits[i]);
            if (order[i] == 'm') month = parts[i];
            if (order[i] == 'd') day = parts[i];
        }
        Date read;
        const DateTimeError error = makeDate(year, month, day, read);
        if (fault == DateTimeError::None) fault = error;
        if (error != DateTimeError::None) continue;
        const bool isForeign = orders.areOfTwoHabits && &order == &orders.all.back();
        if (!found && isForeign) return fault;
        const bool isHabit = orders.areOfTwoHabits && !isForeign;
        const bool mayBeMeant =
            found && (isHabit                         ? read != date
                      : found->back() == order.back() ? found != &orders.all.front() && read != date
                                                      : isNearer(read, date));
        if (mayBeMeant) return DateTimeError::Year;
        if (!found) date = read, found = &order;
    }
    return found ? DateTimeError::None : fault;
}

DateTimeError readDate(Reader& reader, Date& date, std::string_view picture) {
    std::array<int, 3> parts{};
    std::array<std::size_t, 3> digits{};
    const std::string_view written = reader.rest();
    bool isNamed = false;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (i > 0) reader.skip(" -/.,");
        if (isLetter(reader.peek())) {
            parts[i] = monthFromName(reader.word(isLetter));
            if (parts[i] == 0 || isNamed) return DateTimeError::Unspecified;
            isNamed = true;
            continue;
        }
        const auto text = reader.word(isDigit);
        if (text.empty() || text.size() > 5) return DateTimeError::Unspecified;
        digits[i] = text.size();
        parts[i] = std::atoi(std::string(text).c_str());
    }
    return dateIn(ordersOf(written, picture), parts, digits, date);
}

std::string halfName(std::string_view written) {
    std::string name = lowerCase(withPlainSigns(written));
    std::erase_if(name, [](char c) { return c == '.' || c == ' '; });
    return name;
}

// 0 and 1 are the halves of a day, in the user's language or as "pm", "p.m." and "p".
std::optional<int> halfFrom(const std::string& name) {
    const auto& own = formatSettings().names.halves;
    for (const int half : {0, 1}) {
        const std::string english = half ? "pm" : "am";
        if (name == english || name == english.substr(0, 1) || name == halfName(own[half])) return half;
    }
    return std::nullopt;
}

bool hasMinutesBehindPoint(std::string_view text) {
    return text.size() > 2 && text[0] == '.' && isDigit(text[1]) && isDigit(text[2]);
}

DateTimeError readTime(Reader& reader, Time& time) {
    const auto isOfHalf = [](char c) { return isLetter(c) || c == '.' || c == ' '; };
    std::string half = halfName(reader.word(isOfHalf));  // Korean and Chinese begin with it
    MomentParts parts;
    const auto readNumber = [&](Field field) { return (parts[field] = reader.number()).has_value(); };
    if (!readNumber(Field::Hour)) return DateTimeError::Unspecified;
    // "8.5" could be hours and their half.
    const char sign = hasMinutesBehindPoint(reader.rest()) ? '.' : ':';
    if (reader.take(sign) && !readNumber(Field::Minute)) return DateTimeError::Unspecified;
    if (parts[Field::Minute] && reader.take(sign) && !readNumber(Field::Second))
        return DateTimeError::Unspecified;
    if (parts[Field::Second] && (reader.take('.') || reader.take(',') || reader.take(':')))
        parts[Field::Fraction] = numberIn(Field::Fraction, reader.word(isDigit));
    half += halfName(reader.word(isOfHalf));
    if (!half.empty()) parts[Field::Half] = halfFrom(half);
    if (!parts[half.empty() ? Field::Minute : Field::Half]) return DateTimeError::Unspecified;
    return parts.makeTime(time);
}

// Also as the user's country has it, "8 h 30", whatever way of dates it stands behind.
DateTimeError readWholeTime(std::string_view text, Time& time) {
    Reader reader(text);
    const DateTimeError fault = readTime(reader, time);
    reader.skip(" \t\r\n");
    const bool isWhole = fault != DateTimeError::None || reader.atEnd();
    if (isWhole && fault != DateTimeError::Unspecified) return fault;
    DateTime shown;
    const DateTimeError error = readPicture(formatSettings().time).read(text, DateTimeKind::Time, shown);
    if (error == DateTimeError::None) time = shown.time;
    return error;
}

DateTimeError readPlainly(std::string_view text, DateTimeKind kind, DateTime& result,
                          std::string_view picture) {
    Reader reader(text);
    DateTime read;
    if (kind != DateTimeKind::Time)
        if (const auto error = readDate(reader, read.date, picture); error != DateTimeError::None)
            return error;
    reader.skip(" .,");
    const bool hasTime = kind == DateTimeKind::Time || !reader.atEnd();
    if (hasTime) {
        if (kind != DateTimeKind::Time && reader.take('T')) reader.skip(" ");
        if (const auto error = readWholeTime(reader.rest(), read.time); error != DateTimeError::None)
            return error;
    }
    if (kind != DateTimeKind::Time) result.date = read.date;
    if (kind != DateTimeKind::Date && hasTime) result.time = read.time;
    return DateTimeError::None;
}

// The pictures in which the user sees such values.
std::vector<std::string> picturesOf(DateTimeKind kind, std::string_view picture) {
    const FormatSettings& settings = formatSettings();
    std::vector<std::string> pictures;
    if (!picture.empty())
        if (auto own = editablePicture(picture, Type::DateTime)) pictures.push_back(std::move(*own));
    if (kind == DateTimeKind::Time) return pictures;
    for (const std::string& date : {settings.shortDate, settings.longDate}) {
        pictures.push_back(date);
        pictures.push_back(date + ' ' + settings.time);
    }
    return pictures;
}

}  // namespace

int fullYear(int year, std::size_t digits) {
    if (digits > 2) return year;
    return year < 50 ? 2000 + year : 1900 + year;
}

DateTimeError parseDateTime(std::string_view text, DateTimeKind kind, DateTime& result,
                            std::string_view picture) {
    DateTimeError fault = readPlainly(text, kind, result, picture);
    // A day or month that there isn't is none in another order either.
    if (fault != DateTimeError::Unspecified || std::ranges::none_of(text, isDigit)) return fault;
    for (const std::string& shown : picturesOf(kind, picture)) {
        const DateTimeError found = readPicture(shown).read(text, kind, result);
        if (found == DateTimeError::None) return found;
        if (fault == DateTimeError::Unspecified) fault = found;
    }
    return fault;
}

}  // namespace zve
