// Masks for dates and times. Numbers are completed while they are typed: "3" for a month is "03".
#include <algorithm>
#include <array>

#include "engine/format/calendar.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"

namespace zve {
namespace {

using Field = DatePicture::Field;

struct Part {
    Field field;
    std::size_t first;
    std::size_t length;
};

struct Bounds {
    int least;
    int most;
};

Bounds boundsOf(Field field, bool twelveHours) {
    switch (field) {
        case Field::Day:
            return {1, 31};
        case Field::Month:
            return {1, 12};
        case Field::DayOfYear:
            return {1, 366};
        case Field::Hour:
            return twelveHours ? Bounds{1, 12} : Bounds{0, 23};
        case Field::Minute:
        case Field::Second:
            return {0, 59};
        default:
            return {0, 999999};
    }
}

bool isShortYear(const Part& part, std::string_view digits) {
    return part.field == Field::Year && part.length > 2 && digits.size() <= 2;
}

std::string wholeYear(const std::string& digits) {
    return std::to_string(fullYear(std::atoi(digits.c_str()), digits.size()));
}

constexpr std::int64_t kDay = 24 * 3600;

bool isOfTime(Field field) {
    return field == Field::Hour || field == Field::Minute || field == Field::Second ||
           field == Field::Fraction || field == Field::Half;
}

// Empty for a number that no month has.
std::string monthName(int month) {
    if (month < 1 || month > 12) return {};
    return DatePicture("mmm").show({{2000, static_cast<std::uint8_t>(month), 1}, {}});
}

DateTime momentOf(const Value& value) {
    if (const auto* date = std::get_if<Date>(&value)) return {*date, {}};
    if (const auto* time = std::get_if<Time>(&value)) return {{}, *time};
    if (const auto* both = std::get_if<DateTime>(&value)) return *both;
    // A mask that doesn't ask for the year means this one.
    return {{currentDateTime().date.year, 1, 1}, {}};
}

// Null for a day that the year doesn't have.
Value dateInYear(const std::string& year, int day) {
    const Value first = parseValue("1-" + monthName(1) + "-" + year, Type::Date);
    if (isNull(first)) return {};
    const auto counted = dateFromDayNumber(dayNumber(std::get<Date>(first)) + day - 1);
    return counted && counted->year == std::get<Date>(first).year ? Value(*counted) : Value();
}

std::int64_t secondsOf(Field field) {
    switch (field) {
        case Field::Hour:
            return 3600;
        case Field::Half:
            return 12 * 3600;
        case Field::Minute:
            return 60;
        case Field::Second:
        case Field::Fraction:
            return 1;
        default:
            return kDay;
    }
}

// A month that is too short for the day ends sooner.
std::optional<DateTime> movedByMonths(DateTime moment, std::int64_t months) {
    const std::int64_t moved = moment.date.year * 12 + moment.date.month - 1 + months;
    if (moved < 12 || moved >= 12 * 10'000) return std::nullopt;
    const int year = static_cast<int>(moved / 12), month = static_cast<int>(moved % 12) + 1;
    const int day = std::min<int>(moment.date.day, daysInMonth(year, month));
    moment.date = {static_cast<std::int16_t>(year), static_cast<std::uint8_t>(month),
                   static_cast<std::uint8_t>(day)};
    return moment;
}

std::optional<DateTime> movedBySeconds(DateTime moment, std::int64_t seconds) {
    const std::int64_t after =
        moment.time.hour * 3600 + moment.time.minute * 60 + moment.time.second + seconds;
    const std::int64_t inDay = (after % kDay + kDay) % kDay;
    const auto date = dateFromDayNumber(dayNumber(moment.date) + static_cast<long>((after - inDay) / kDay));
    if (!date) return std::nullopt;
    return DateTime{*date, timeAfter(inDay * 1'000'000 + moment.time.microsecond)};
}

class MomentMask final : public SlotMask {
  public:
    explicit MomentMask(MaskKind kind) : kind_(kind) {}
    bool read(std::string_view text);

    MaskedText show(const Value& value) const override;
    Value value(const std::u32string& text, const Value& before) const override;
    Value stepped(const MaskedText& field, const Value& value, int steps) const override;
    bool type(MaskedText& field, char32_t character) const override;

  protected:
    std::optional<std::size_t> put(std::u32string& text, std::size_t place,
                                   char32_t character) const override;
    void leave(std::u32string& text, std::size_t place) const override;

  private:
    using Entries = std::array<std::string, static_cast<std::size_t>(Field::Half) + 1>;  // by their fields
    std::optional<Entries> entriesOf(const std::u32string& text, const Date& known) const;
    bool mayMiss(const Part& part) const;
    bool isName(const Part& part) const { return part.field == Field::Month && part.length == 3; }
    const Part& partAt(std::size_t place) const;
    bool fits(const std::u32string& text, const Part& part) const;
    std::string typed(const std::u32string& text, const Part& part) const;
    Value asKind(const DateTime& moment) const;

    MaskKind kind_;
    std::vector<Part> parts_;
    std::string picture_;
    bool twelveHours_ = false;
};

bool MomentMask::read(std::string_view text) {
    const DatePicture picture(text);
    for (const DatePicture::Token& token : picture.tokens()) {
        if (token.field == Field::Literal) {
            for (const char32_t sign : decodeText(token.text)) addSign(sign);
            picture_.append("\"").append(token.text).append("\"");
            continue;
        }
        std::size_t length = std::max<std::size_t>(token.length, 2);
        if (token.field == Field::Fraction) length = token.length;
        if (token.field == Field::DayOfYear) length = 3;
        if (token.field == Field::Year) length = token.length > 2 ? 4 : 2;
        if (token.field == Field::Half) length = token.length == 5 ? 2 : 1;
        // Names of days follow from the date, and whole names of months have no fixed length.
        const std::size_t most = token.field == Field::Month ? 3 : token.field == Field::Day ? 2 : 6;
        if (length > most) return false;
        const bool ofTime = isOfTime(token.field);
        if ((kind_ == MaskKind::Date && ofTime) || (kind_ == MaskKind::Time && !ofTime)) return false;
        twelveHours_ |= token.field == Field::Half;
        parts_.push_back({token.field, slots().size(), length});
        addSlots(token.field == Field::Half || (token.field == Field::Month && length == 3) ? 'a' : '#',
                 length);
        constexpr std::string_view kLetters = " dmyjhmsf";  // in the fields' order
        picture_ += token.field == Field::Half
                        ? token.text
                        : std::string(length, kLetters[static_cast<std::size_t>(token.field)]);
    }
    return hasSlots();
}

const Part& MomentMask::partAt(std::size_t place) const {
    for (const Part& part : parts_)
        if (place <= part.first + part.length) return part;
    return parts_.back();
}

std::string MomentMask::typed(const std::u32string& text, const Part& part) const {
    std::string letters = encodeText(text.substr(part.first, part.length));
    const std::string untyped = encodeText(std::u32string(1, kUntyped));
    for (std::size_t at = letters.find(untyped); at != std::string::npos; at = letters.find(untyped))
        letters.erase(at, untyped.size());
    return letters;
}

bool MomentMask::fits(const std::u32string& text, const Part& part) const {
    const std::string digits = typed(text, part);
    const auto [least, most] = boundsOf(part.field, twelveHours_);
    if (part.field == Field::Year || part.field == Field::Fraction || digits.size() < part.length)
        return true;
    const int number = std::atoi(digits.c_str());
    return number >= least && number <= most;
}

// People end a part with the sign that lies best on their keyboard.
bool MomentMask::type(MaskedText& field, char32_t character) const {
    if (SlotMask::type(field, character)) return true;
    constexpr std::u32string_view kSeparators = U"./-:, ";
    if (kSeparators.find(character) == std::u32string_view::npos || field.anchor != field.caret) return false;
    std::size_t sign = std::min(field.caret, slots().size());
    if (sign > 0 && isSign(sign - 1)) --sign;
    while (sign < slots().size() && !isSign(sign)) ++sign;
    return sign < slots().size() && SlotMask::type(field, slots()[sign].sign);
}

std::optional<std::size_t> MomentMask::put(std::u32string& text, std::size_t place,
                                           char32_t character) const {
    const Part& part = partAt(place + 1);
    const std::u32string before = text;
    if (part.field == Field::Half) {
        const bool morning = character == U'a' || character == U'A';
        if (!morning && character != U'p' && character != U'P') return std::nullopt;
        text[part.first] = morning ? U'A' : U'P';
        if (part.length == 2) text[part.first + 1] = U'M';
        return part.first + part.length;
    }
    if (isName(part)) {
        const bool letter = (character | 0x20) >= U'a' && (character | 0x20) <= U'z';
        if (!letter) return std::nullopt;
        text[place] = place == part.first ? character & ~char32_t{0x20} : character | 0x20;
        return place + 1;
    }
    if (!isDigit(character)) return std::nullopt;
    text[place] = character;
    const int most = boundsOf(part.field, twelveHours_).most;
    const bool begins = place == part.first && part.length == 2;
    if (begins && most < 100 && static_cast<int>(character - U'0') * 10 > most) {
        text[place] = U'0';
        text[place + 1] = character;
        return place + 2;
    }
    // A new first digit makes the old second one void, "31" on the way to "09".
    if (begins && !fits(text, part)) text[place + 1] = kUntyped;
    if (fits(text, part)) return place + 1;
    text = before;
    return std::nullopt;
}

void MomentMask::leave(std::u32string& text, std::size_t place) const {
    const Part& part = partAt(place);
    std::string digits = typed(text, part);
    if (isName(part) || part.field == Field::Half || part.field == Field::Fraction || digits.empty()) return;
    if (isShortYear(part, digits)) digits = wholeYear(digits);
    const std::u32string padded =
        decodeText(std::string(part.length - std::min(part.length, digits.size()), '0') + digits);
    text.replace(part.first, part.length, padded);
}

MaskedText MomentMask::show(const Value& value) const {
    if (isNull(value)) return {untyped()};
    return {decodeText(DatePicture(picture_).show(momentOf(value)))};
}

Value MomentMask::asKind(const DateTime& moment) const {
    if (kind_ == MaskKind::Date) return moment.date;
    if (kind_ == MaskKind::Time) return moment.time;
    return moment;
}

// Seconds may be left out, and a date's whole time.
bool MomentMask::mayMiss(const Part& part) const {
    return part.field == Field::Second || part.field == Field::Fraction ||
           (kind_ == MaskKind::DateTime && isOfTime(part.field));
}

// Nothing when a part lacks digits. What the mask doesn't ask for is known already.
std::optional<MomentMask::Entries> MomentMask::entriesOf(const std::u32string& text,
                                                         const Date& known) const {
    // As the reader of dates takes them in any country: the day, the month by its name, the year.
    Entries entries = {"",
                       std::to_string(known.day),
                       monthName(known.month),
                       std::to_string(known.year),
                       "",
                       "0",
                       "0",
                       "0",
                       "0",
                       ""};
    for (const Part& part : parts_) {
        std::string entry = typed(text, part);
        if (entry.empty() && mayMiss(part)) continue;
        if (entry.size() == 2 && isShortYear(part, entry)) entry = wholeYear(entry);
        if (entry.size() < part.length && part.field != Field::Fraction) return std::nullopt;
        if (part.field == Field::Month && !isName(part)) entry = monthName(std::atoi(entry.c_str()));
        entries[static_cast<std::size_t>(part.field)] = std::move(entry);
    }
    return entries;
}

Value MomentMask::value(const std::u32string& text, const Value& before) const {
    const DateTime known = momentOf(before);
    const std::optional<Entries> entries = isEmpty(text) ? std::nullopt : entriesOf(text, known.date);
    if (!entries) return {};
    const auto& [literal, day, month, year, dayOfYear, hour, minute, second, fraction, half] = *entries;
    const Value date = dayOfYear.empty() ? parseValue(day + "-" + month + "-" + year, Type::Date)
                                         : dateInYear(year, std::atoi(dayOfYear.c_str()));
    const bool asksForTime = std::ranges::any_of(parts_, isOfTime, &Part::field);
    const Value time =
        asksForTime ? parseValue(hour + ":" + minute + ":" + second + "." + fraction + " " + half, Type::Time)
                    : Value(known.time);
    if (isNull(date) || isNull(time)) return {};
    return asKind({std::get<Date>(date), std::get<Time>(time)});
}

Value MomentMask::stepped(const MaskedText& field, const Value& value, int steps) const {
    if (isNull(value)) return asKind(currentDateTime());
    const DateTime moment = momentOf(value);
    const Field part = partAt(field.caret).field;
    const bool isYear = part == Field::Year;
    const auto moved = isYear || part == Field::Month
                           ? movedByMonths(moment, std::int64_t{steps} * (isYear ? 12 : 1))
                           : movedBySeconds(moment, secondsOf(part) * steps);
    return moved ? asKind(*moved) : value;
}

}  // namespace

std::unique_ptr<const EditMask> readMomentMask(std::string_view text, MaskKind kind) {
    const auto picture = editablePicture(text, Type::DateTime);
    auto mask = std::make_unique<MomentMask>(kind);
    if (!picture || !mask->read(*picture)) return nullptr;
    return mask;
}

}  // namespace zve
