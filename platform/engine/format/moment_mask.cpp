// Masks for dates and times. Numbers are completed while they are typed: "3" for a month is "03".
#include <algorithm>
#include <array>

#include "engine/format/calendar.h"
#include "engine/format/date_order.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"
#include "engine/format/moment_parts.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"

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

bool beginsWithCentury(std::string_view digits) {
    return digits.starts_with("19") || digits.starts_with("20");
}

std::string wholeYear(const std::string& digits) {
    return std::to_string(numberIn(Field::Year, digits));
}

// Where four digits have room, and two don't tell the century.
bool lacksCentury(const Part& part, std::string_view digits) {
    return isShortYear(part, digits) && isFarAhead(numberIn(Field::Year, digits));
}

bool isLatin(char32_t character) {
    return (character | 0x20) >= U'a' && (character | 0x20) <= U'z';
}

// " PM", also while it is typed.
bool isHalf(std::u32string_view keys) {
    if (keys.starts_with(U' ')) keys.remove_prefix(1);
    const auto begins = [&](std::u32string_view word) {
        return std::ranges::equal(word.substr(0, keys.size()), keys, {}, {},
                                  [](char32_t key) { return key | 0x20; });
    };
    return begins(U"am") || begins(U"pm");
}

constexpr std::int64_t kDay = 24 * 3600;
constexpr std::size_t kShortYear = 2;  // digits

bool isOfTime(Field field) {
    return field == Field::Hour || field == Field::Minute || field == Field::Second ||
           field == Field::Fraction || field == Field::Half;
}

// 0 for a name that no month has.
int monthOf(std::string_view name) {
    const auto found = std::ranges::find_if(kEnglishNames.shortMonths, [&](const std::string& month) {
        return lowerCase(month) == lowerCase(name);
    });
    return found == kEnglishNames.shortMonths.end()
               ? 0
               : static_cast<int>(found - kEnglishNames.shortMonths.begin()) + 1;
}

DateTime momentOf(const Value& value) {
    if (const auto* date = std::get_if<Date>(&value)) return {*date, {}};
    if (const auto* time = std::get_if<Time>(&value)) return {{}, *time};
    if (const auto* both = std::get_if<DateTime>(&value)) return *both;
    // A mask that doesn't ask for the year means this one.
    return {{currentDateTime().date.year, 1, 1}, {}};
}

// Nothing for a day that the year doesn't have.
std::optional<Date> dateInYear(int year, int day) {
    const Date first{static_cast<std::int16_t>(year), 1, 1};
    const auto counted = isValid(first) ? dateFromDayNumber(dayNumber(first) + day - 1) : std::nullopt;
    return counted && counted->year == year ? counted : std::nullopt;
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
    void endPart(MaskedText& field, std::size_t digits) const override;
    void shortenYear(MaskedText& field, std::u32string_view keys) const override;
    bool isAtEnd(const MaskedText& field) const override;
    Value read(const std::u32string& text, const Value& before) const override;
    std::optional<MaskedText> strayed(const MaskedText& start, std::u32string_view keys) const override;
    std::optional<std::size_t> openPlace(const MaskedText& start, std::u32string_view keys) const override;

  protected:
    std::optional<std::size_t> put(std::u32string& text, std::size_t place,
                                   char32_t character) const override;
    void leave(std::u32string& text, std::size_t place) const override;

  private:
    bool asksForTime() const { return std::ranges::any_of(parts_, isOfTime, &Part::field); }
    Value readBehindDate(const std::u32string& text) const;
    Value withTime(const Value& date, std::u32string_view keys) const;
    std::optional<std::string> entryOf(const std::u32string& text, const Part& part) const;
    std::optional<int> partIn(const std::string& entry, const Part& part, int knownYear) const;
    bool mayMiss(const Part& part) const;
    // What was typed since the last separator.
    struct Run {
        std::optional<std::size_t> first = std::nullopt;  // of the parts that it went into
        std::size_t last = 0;
        bool isName = false;
        bool isDivided = false;  // a separator stands before it in the same date or time
        bool isAtStart = true;
    };
    std::size_t partFrom(std::size_t place) const;
    bool endsRun(const Run& run, std::size_t next, char32_t separator) const;
    bool goesOn(const Run& run, std::size_t next) const;
    bool isFilledBy(MaskedText field, std::u32string_view keys) const;
    bool hasCertainYear(const std::u32string& text) const;
    bool isAtStart(const MaskedText& field) const;
    bool isInOtherOrder(const MaskedText& field, std::u32string_view keys) const;
    bool mayBeShortDate(MaskedText field, std::u32string_view keys) const;
    bool endsWithinOldPart(MaskedText field, std::u32string_view keys) const;
    bool beginsWithItsYear(MaskedText field, std::u32string_view keys) const;
    struct ShortPart {
        std::size_t part;
        std::optional<std::size_t> openPlace;  // none: nothing can follow there
    };
    std::optional<ShortPart> shortPart(MaskedText field, std::u32string_view keys) const;
    bool isMeant(const MaskedText& start, std::u32string_view keys) const {
        return !strayed(start, keys) && !openPlace(start, keys);
    }
    bool follow(MaskedText& field, Run& run, char32_t key) const;
    std::size_t lastBeside(std::size_t part) const;
    std::size_t endBeside(std::size_t part) const {
        const Part& last = parts_[lastBeside(part)];
        return last.first + last.length;
    }
    bool isName(const Part& part) const { return part.field == Field::Month && part.length == 3; }
    const Part& partAt(std::size_t place) const;
    bool fits(const std::u32string& text, const Part& part) const;
    std::string typed(const std::u32string& text, const Part& part) const;
    Value asKind(const DateTime& moment) const;
    Value now() const;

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
        // Two answers to one question: nobody could tell which one counts.
        if (std::ranges::find(parts_, token.field, &Part::field) != parts_.end()) return false;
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
        if (!isLatin(character)) return std::nullopt;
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

void MomentMask::endPart(MaskedText& field, std::size_t digits) const {
    const Part& part = partAt(field.caret);
    if (digits == 0 || field.caret != part.first + digits || isName(part)) return;
    if (part.field == Field::Year && digits != kShortYear) return;
    for (std::size_t old = field.caret; old < part.first + part.length; ++old) field.text[old] = kUntyped;
}

void MomentMask::shortenYear(MaskedText& field, std::u32string_view keys) const {
    const auto year = std::ranges::find(parts_, Field::Year, &Part::field);
    if (year == parts_.end() || field.caret != year->first + kShortYear || keys.size() < kShortYear) return;
    if (!std::ranges::all_of(keys.substr(keys.size() - kShortYear), isDigit)) return;
    const std::string read = typed(field.text, *year);
    // Whoever types only "19" over the beginning of 2024 may mean the century.
    const bool isCentury = keys.size() == kShortYear && beginsWithCentury(read);
    if (read.size() <= kShortYear || (isCentury && !isFarAhead(numberIn(Field::Year, read)))) return;
    for (std::size_t old = field.caret; old < year->first + year->length; ++old) field.text[old] = kUntyped;
}

void MomentMask::leave(std::u32string& text, std::size_t place) const {
    const Part& part = partAt(place);
    std::string digits = typed(text, part);
    if (isName(part) || part.field == Field::Half || part.field == Field::Fraction || digits.empty()) return;
    if (lacksCentury(part, digits)) return;
    if (isShortYear(part, digits)) digits = wholeYear(digits);
    const std::u32string padded =
        decodeText(std::string(part.length - std::min(part.length, digits.size()), '0') + digits);
    text.replace(part.first, part.length, padded);
}

MaskedText MomentMask::show(const Value& value) const {
    if (isNull(value)) return {untyped()};
    return {decodeText(DatePicture(picture_).show(momentOf(value), kEnglishNames))};
}

Value MomentMask::asKind(const DateTime& moment) const {
    if (kind_ == MaskKind::Date) return moment.date;
    if (kind_ == MaskKind::Time) return moment.time;
    return moment;
}

// Seconds may be left out, the half of the day as in "8:30", the minutes of a whole hour, and a date's time.
bool MomentMask::mayMiss(const Part& part) const {
    const bool hasHour = std::ranges::find(parts_, Field::Hour, &Part::field) != parts_.end();
    return part.field == Field::Second || part.field == Field::Fraction || part.field == Field::Half ||
           (part.field == Field::Minute && hasHour) || (kind_ == MaskKind::DateTime && isOfTime(part.field));
}

// Nothing when the part lacks digits; empty where none are needed.
std::optional<std::string> MomentMask::entryOf(const std::u32string& text, const Part& part) const {
    std::string entry = typed(text, part);
    if (entry.empty()) return mayMiss(part) ? std::optional(entry) : std::nullopt;
    const bool isWhole = part.field == Field::Year ? entry.size() == 2 || entry.size() == part.length
                                                   : !isName(part) || entry.size() == part.length;
    return isWhole && !lacksCentury(part, entry) ? std::optional(entry) : std::nullopt;
}

std::optional<int> MomentMask::partIn(const std::string& entry, const Part& part, int knownYear) const {
    if (isName(part)) return monthOf(entry);
    if (part.field == Field::Half) return entry.empty() ? std::nullopt : std::optional<int>(entry[0] != 'A');
    const int number = numberIn(part.field, entry);
    // The mask may not show the century, which is that of before while nobody changes the year.
    const bool isShort = part.field == Field::Year && part.length == 2;
    return isShort && number % 100 == knownYear % 100 ? knownYear : number;
}

// What the mask doesn't ask for is known already, but a new time has nothing of the one before.
Value MomentMask::value(const std::u32string& text, const Value& before) const {
    if (isEmpty(text)) return {};
    const DateTime known = momentOf(before);
    MomentParts said;
    for (const Part& part : parts_) {
        const std::optional<std::string> entry = entryOf(text, part);
        if (!entry) return {};
        said[part.field] = partIn(*entry, part, known.date.year);
    }
    if (const int day = said[Field::DayOfYear].value_or(0)) {
        const std::optional<Date> counted = dateInYear(said[Field::Year].value_or(known.date.year), day);
        if (!counted) return {};
        said[Field::Month] = counted->month;
        said[Field::Day] = counted->day;
    }
    DateTime moment = known;
    if (said.makeDate(moment.date) != DateTimeError::None ||
        said.makeTime(moment.time) != DateTimeError::None)
        return {};
    if (moment.time != known.time && known.time != Time()) return value(text, DateTime{known.date, {}});
    return asKind(moment);
}

// ---- What isn't written as the mask has it

// More may come behind two digits that could begin a whole year.
bool MomentMask::isAtEnd(const MaskedText& field) const {
    const Part& last = parts_.back();
    const std::string entry = typed(whole(field.text), last);
    const bool mayGoOn = last.field == Field::Year && last.length == 2 && beginsWithCentury(entry);
    return !mayGoOn && SlotMask::isAtEnd(field);
}

Value MomentMask::read(const std::u32string& text, const Value& before) const {
    MaskedText field;
    // Digits alone say nothing about where a part ends.
    const bool isDivided = parts_.size() == 1 || !std::ranges::all_of(text, isDigit);
    if (isDivided && typeText(*this, field, text) && isMeant({}, text))
        if (Value typed = value(field.text, before); !isNull(typed)) return typed;
    const std::string own = encodeText(text);
    const Type type = zve::typeOf(kind_);
    Value written = inFormerCentury(own, type, picture_, before, encodeText(show(before).text));
    if (isNull(written)) written = writtenValue(own, type, picture_);
    if (auto* moment = std::get_if<DateTime>(&written); moment && !asksForTime() && moment->time == Time())
        moment->time = momentOf(before).time;
    return isNull(written) && kind_ == MaskKind::DateTime && asksForTime() ? readBehindDate(text) : written;
}

// Whoever writes the date in his own way leaves the signs of the time to the mask all the same, as in
// "27/01/05 0830".
Value MomentMask::readBehindDate(const std::u32string& text) const {
    for (std::size_t blank = text.find(U' '); blank != text.npos; blank = text.find(U' ', blank + 1)) {
        const Value date = writtenValue(encodeText(text.substr(0, blank)), Type::Date, picture_);
        if (!isNull(date)) return withTime(date, text.substr(blank + 1));
    }
    return {};
}

Value MomentMask::withTime(const Value& date, std::u32string_view keys) const {
    // One letter says which half of the day is meant.
    const std::size_t end = keys.find_last_of(U"0123456789") + 1;
    const std::u32string_view half = keys.substr(end);
    std::u32string time(keys.substr(0, end));
    time += isHalf(half) ? half.substr(half.starts_with(U' '), 1) : half;
    MaskedText start = show(date);
    start.anchor = std::ranges::find_if(parts_, isOfTime, &Part::field)->first;
    start.caret = start.text.size();
    MaskedText field = start;
    return typeText(*this, field, time) && isMeant(start, time) ? value(field.text, date) : Value();
}

// The part that the next digit goes into.
std::size_t MomentMask::partFrom(std::size_t place) const {
    const std::size_t slot = pastSigns(place);
    const auto part =
        std::ranges::find_if(parts_, [&](const Part& each) { return slot < each.first + each.length; });
    return static_cast<std::size_t>(part - parts_.begin());
}

// The last part of the date, or of the time, that the part belongs to.
std::size_t MomentMask::lastBeside(std::size_t part) const {
    const bool ofTime = isOfTime(parts_[part].field);
    while (part + 1 < parts_.size() && isOfTime(parts_[part + 1].field) == ofTime) ++part;
    return part;
}

// Digits in one go may fill a whole date, but neither half of one nor what is separated from it. A time
// begins behind a blank, or the mask's own sign.
bool MomentMask::endsRun(const Run& run, std::size_t next, char32_t separator) const {
    const bool isLast = run.last + 1 < parts_.size() && lastBeside(run.last) == run.last;
    if (!isLast) return run.first == run.last;
    if (run.first != run.last && next != run.last + 1) return false;
    const std::size_t end = parts_[run.last].first + parts_[run.last].length;
    bool isOwn = separator == U' ' || separator == U',';
    for (std::size_t sign = end; sign < parts_[run.last + 1].first; ++sign)
        isOwn |= slots()[sign].sign == separator;
    return isOwn;
}

bool MomentMask::goesOn(const Run& run, std::size_t next) const {
    if (!run.first || next == run.last) return true;
    return !run.isDivided && lastBeside(run.last) == lastBeside(next);
}

// Types the key. False when it means something else than the mask made of it.
bool MomentMask::follow(MaskedText& field, Run& run, char32_t key) const {
    const bool isLetter = isLatin(key);
    const std::size_t next = partFrom(std::min(field.anchor, field.caret));
    if (!type(field, key)) return false;
    const bool isSameRun = run.first && run.isName == isLetter;
    if (isLetter || isDigit(key)) {
        if (isSameRun && !goesOn(run, next)) return false;
        run = {isSameRun ? run.first : next, next, isLetter, run.isDivided, false};
        return true;
    }
    const std::size_t after = partFrom(field.caret), last = parts_.size() - 1;
    const std::size_t from = run.first ? run.last : next;
    const bool isNext =
        run.first ? after == run.last + 1 && endsRun(run, next, key) : after == next || run.isAtStart;
    run = {.isDivided = lastBeside(std::min(from, last)) == lastBeside(std::min(after, last)),
           .isAtStart = false};
    return isNext;
}

// Digits in one go that fill the whole mask, a date with its time, mean just that. The half of the day may
// follow, and the seconds be left out.
bool MomentMask::isFilledBy(MaskedText field, std::u32string_view keys) const {
    std::size_t places = 0, minutesEnd = 0;
    for (const Part& part : parts_) {
        if (part.field == Field::Half) continue;
        places += part.length;
        if (part.field != Field::Second && part.field != Field::Fraction) minutesEnd += part.length;
    }
    const auto end = static_cast<std::size_t>(std::ranges::find_if_not(keys, isDigit) - keys.begin());
    const bool isWhole = end == places && (end == keys.size() || (twelveHours_ && isHalf(keys.substr(end))));
    if (!isWhole && (end != minutesEnd || end != keys.size())) return false;
    return isAtStart(field) && typeText(*this, field, keys.substr(0, end)) &&
           (isWhole || hasCertainYear(field.text));
}

// Two digits of a year and an hour behind them look like a whole year, and the other way round.
bool MomentMask::hasCertainYear(const std::u32string& text) const {
    const auto year = std::ranges::find(parts_, Field::Year, &Part::field);
    return year == parts_.end() || beginsWithCentury(typed(text, *year)) == (year->length > 2);
}

bool MomentMask::isAtStart(const MaskedText& field) const {
    return pastSigns(std::min(field.anchor, field.caret)) == parts_.front().first;
}

// Signs that may tell another order of day, month and year than the mask has.
bool MomentMask::isInOtherOrder(const MaskedText& field, std::u32string_view keys) const {
    return isAtStart(field) && mayLeaveOrderOf(picture_, encodeText(keys));
}

// Many write "261224" for the 24th of December 2026. A mask with room for the whole year would take 2612 for
// it, and put zeros before the rest.
bool MomentMask::mayBeShortDate(MaskedText field, std::u32string_view keys) const {
    constexpr std::size_t kWholeYear = 4;
    keys = keys.substr(0, static_cast<std::size_t>(std::ranges::find_if_not(keys, isDigit) - keys.begin()));
    const auto year = std::ranges::find(parts_, Field::Year, &Part::field);
    if (year == parts_.end() || !isAtStart(field) || !isShortDate(encodeText(keys))) return false;
    typeText(*this, field, keys);
    const std::string yearRead = typed(field.text, *year);
    if (yearRead.size() < kWholeYear) return false;
    std::u32string read = field.text.substr(0, field.caret);
    std::erase_if(read, [](char32_t sign) { return !isDigit(sign); });
    return read != keys || !beginsWithCentury(yearRead) || isFarAhead(numberIn(Field::Year, yearRead));
}

// "24.12.26" typed over a day of 2024 is none of 2624, nor "2026-12-2" over the 24th that day.
bool MomentMask::endsWithinOldPart(MaskedText field, std::u32string_view keys) const {
    const Part& last = parts_[lastBeside(0)];
    if (isOfTime(last.field) || isName(last) || &last == &parts_.front() || !isAtStart(field)) return false;
    const bool isYear = last.field == Field::Year;
    if (!isYear && std::ranges::all_of(keys, isDigit)) return false;
    typeText(*this, field, keys);
    const std::size_t digits = isYear ? kShortYear : 1;
    return field.caret == last.first + digits && typed(field.text, last).size() > digits;
}

// "20121120" is no day of the year 1120, whatever follows.
bool MomentMask::beginsWithItsYear(MaskedText field, std::u32string_view keys) const {
    constexpr std::size_t kDate = 8;
    keys = keys.substr(0, kDate);
    const std::string digits = encodeText(keys);
    return writtenAsDate(digits) != digits && isAtStart(field) && typeText(*this, field, keys) &&
           !hasCertainYear(field.text);
}

// Digits in one go tell the minutes from the hour only where those have two of their own: "130" is no 13:00,
// nor "229" 22:09. What the mask puts before a single one isn't what was typed.
std::optional<MomentMask::ShortPart> MomentMask::shortPart(MaskedText field, std::u32string_view keys) const {
    std::size_t part = 0, digits = 0;
    bool isBehindOther = false;
    const auto isShort = [&] {
        const Field kind = parts_[part].field;
        return isBehindOther && isOfTime(kind) && kind != Field::Fraction && digits < parts_[part].length;
    };
    for (const char32_t key : keys) {
        const std::size_t next = partFrom(std::min(field.anchor, field.caret));
        const bool isNext = !isDigit(key) || (digits > 0 && next != part);
        if (isNext && isShort()) return ShortPart{part, std::nullopt};
        if (!type(field, key)) continue;
        isBehindOther = isDigit(key) && (isBehindOther || isNext);
        digits = isDigit(key) ? (isNext ? 1 : digits + 1) : 0;
        part = std::min(next, parts_.size() - 1);
    }
    if (!isShort()) return std::nullopt;
    const bool isOpen = field.caret == parts_[part].first + digits && field.text[field.caret] == kUntyped;
    return ShortPart{part, isOpen ? std::optional(field.caret) : std::nullopt};
}

std::optional<std::size_t> MomentMask::openPlace(const MaskedText& start, std::u32string_view keys) const {
    const auto part = shortPart(start, keys);
    return part ? part->openPlace : std::nullopt;
}

std::optional<MaskedText> MomentMask::strayed(const MaskedText& start, std::u32string_view keys) const {
    if (beginsWithItsYear(start, keys)) return asTyped(start, keys, endBeside(0));
    if (const auto part = shortPart(start, keys); part && !part->openPlace)
        return asTyped(start, keys, parts_[part->part].first + parts_[part->part].length);
    if (isFilledBy(start, keys)) return std::nullopt;
    if (isInOtherOrder(start, keys) || mayBeShortDate(start, keys) || endsWithinOldPart(start, keys))
        return asTyped(start, keys, endBeside(0));
    MaskedText field = start;
    Run run;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        const std::size_t next = partFrom(std::min(field.anchor, field.caret));
        const std::size_t part = std::min(run.first ? run.last : next, parts_.size() - 1);
        if (follow(field, run, keys[i])) continue;
        // Nothing was typed yet, and this can't begin anything. Words of other scripts may; "é" lies on a
        // key for digits.
        constexpr char32_t kLastLatin = 0x24F;
        const bool mayBegin = isLatin(keys[i]) || isDigit(keys[i]) || keys[i] > kLastLatin;
        if (i == 0 && (next == parts_.size() || !mayBegin)) return std::nullopt;
        return asTyped(start, keys, endBeside(part));
    }
    return std::nullopt;
}

// With nothing that the mask doesn't show, as if it were typed. A time alone is one of today.
Value MomentMask::now() const {
    const DateTime now = currentDateTime();
    const std::u32string text = show(now).text;
    if (std::ranges::all_of(parts_, isOfTime, &Part::field)) return value(text, DateTime{now.date, {}});
    return value(text, {});
}

Value MomentMask::stepped(const MaskedText& field, const Value& value, int steps) const {
    if (isNull(value)) return now();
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
