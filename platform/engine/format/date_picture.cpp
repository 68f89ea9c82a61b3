#include "engine/format/date_picture.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdlib>
#include <optional>
#include <span>
#include <unordered_map>
#include <utility>

#include "ascii/ascii.h"
#include "engine/format/display_format.h"
#include "engine/format/moment_parts.h"
#include "engine/format/picture_text.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"

namespace zve {
namespace {

std::string lower(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), toLower);
    return result;
}

std::string padded(int number, std::size_t digits) {
    std::string text = std::to_string(number);
    if (text.size() < digits) text.insert(0, digits - text.size(), '0');
    return text;
}

std::string halfOfDay(const Time& time, const std::string& picture, const DateNames& names) {
    const std::size_t half = time.hour < 12 ? 0 : 1;
    const std::size_t middle = picture.find('/');
    const bool isWhole = middle > 1;
    if (isWhole && !names.halves[half].empty()) return names.halves[half];
    return half ? picture.substr(middle + 1) : picture.substr(0, middle);
}

}  // namespace

DatePicture::DatePicture(std::string_view text) {
    constexpr std::string_view kLetters = "dmyjhsf";
    constexpr std::array kFields = {Field::Day,  Field::Month,  Field::Year,    Field::DayOfYear,
                                    Field::Hour, Field::Second, Field::Fraction};
    PictureReader reader(text);
    while (!reader.atEnd()) {
        if (auto literal = reader.readLiteral()) {
            tokens_.push_back({Field::Literal, 0, std::move(*literal)});
            continue;
        }
        const std::string ahead = lower(reader.rest().substr(0, 5));
        const std::size_t half = ahead == "am/pm" ? 5 : ahead.starts_with("a/p") ? 3 : 0;
        if (half) {
            tokens_.push_back({Field::Half, half, std::string(reader.rest().substr(0, half))});
            reader.skip(half);
            twelveHours_ = true;
            continue;
        }
        const auto letter = kLetters.find(ahead[0]);
        if (letter == std::string_view::npos) {
            tokens_.push_back({Field::Literal, 0, std::string(1, reader.take())});
            continue;
        }
        const std::string rest = lower(reader.rest());
        const std::size_t length = std::min(rest.find_first_not_of(ahead[0]), rest.size());
        tokens_.push_back({kFields[letter], length, {}});
        hasDay_ |= kFields[letter] == Field::Day && length < 3;
        reader.skip(length);
    }
    markMinutes();
}

// "m" stands for minutes when hours stand before it or seconds after it.
void DatePicture::markMinutes() {
    std::vector<Token*> fields;
    for (Token& token : tokens_)
        if (token.field != Field::Literal) fields.push_back(&token);
    for (std::size_t i = 0; i < fields.size(); ++i) {
        if (fields[i]->field != Field::Month || fields[i]->length > 2) continue;
        const bool afterHour = i > 0 && fields[i - 1]->field == Field::Hour;
        const bool beforeSecond = i + 1 < fields.size() && fields[i + 1]->field == Field::Second;
        if (afterHour || beforeSecond) fields[i]->field = Field::Minute;
    }
}

DatePicture DatePicture::without(DateTimeKind kind) const {
    const auto goes = [&](const Token& token) {
        const bool isOfDate = token.field == Field::Day || token.field == Field::Month ||
                              token.field == Field::Year || token.field == Field::DayOfYear;
        return token.field != Field::Literal && isOfDate == (kind == DateTimeKind::Date);
    };
    DatePicture rest = *this;
    if (std::ranges::none_of(tokens_, goes)) return rest;
    rest.tokens_.clear();
    // What stands beside a part that goes is lost with it.
    std::size_t begin = 0;
    bool isAfterLost = false;
    for (const Token& token : tokens_) {
        const bool isLiteral = token.field == Field::Literal;
        if (goes(token)) {
            rest.tokens_.resize(begin);
        } else if (!isLiteral || !isAfterLost) {
            rest.tokens_.push_back(token);
            if (!isLiteral) begin = rest.tokens_.size();
        }
        if (!isLiteral) isAfterLost = goes(token);
    }
    return rest;
}

std::string DatePicture::show(const DateTime& value) const {
    return show(value, formatSettings().names);
}

std::string DatePicture::show(const DateTime& value, const DateNames& names) const {
    const auto& [date, time] = value;
    const bool isLength = !isOfDay(time), hasHalves = twelveHours_ && !isLength;
    std::string sign = time < Time() ? "-" : "";
    const auto ofTime = [&](int number, std::size_t digits) {
        return std::exchange(sign, {}) + padded(std::abs(number), digits);
    };
    const auto weekday = static_cast<std::size_t>(dayOfWeek(date) - 1);
    const std::size_t month = date.month - 1U;
    std::string result;
    for (const Token& token : tokens_) {
        switch (token.field) {
            case Field::Literal:
                result += token.text;
                break;
            case Field::Day:
                result += token.length > 3    ? names.days[weekday]
                          : token.length == 3 ? names.shortDays[weekday]
                                              : padded(date.day, token.length);
                break;
            case Field::Month:
                result += token.length > 3    ? (hasDay_ ? names.months : names.monthsAlone)[month]
                          : token.length == 3 ? names.shortMonths[month]
                                              : padded(date.month, token.length);
                break;
            case Field::Year:
                result += token.length > 2 ? padded(date.year, 4) : padded(date.year % 100, 2);
                break;
            case Field::DayOfYear:
                result += padded(dayOfYear(date), 3);
                break;
            case Field::Hour:
                result += ofTime(hasHalves ? (time.hour + 11) % 12 + 1 : time.hour,
                                 std::min<std::size_t>(token.length, 2));
                break;
            case Field::Minute:
                result += ofTime(time.minute, token.length);
                break;
            case Field::Second:
                result += ofTime(time.second, std::min<std::size_t>(token.length, 2));
                break;
            case Field::Fraction:
                result += padded(std::abs(time.microsecond), 6).substr(0, token.length);
                break;
            case Field::Half:
                if (hasHalves) result += halfOfDay(time, token.text, names);
                break;
        }
    }
    return isLength && twelveHours_ ? std::string(ascii::trimmed(result)) : result;
}

// ---- Reading, as a country shows them: "2026. 03. 09.", "14 h 05 min 07 s", "오후 2시 5분 7초"

namespace {

using Field = DatePicture::Field;
using Token = DatePicture::Token;

std::string comparable(std::string_view text) {
    return asLookedFor(withPlainSigns(text));
}

class ShownMoment {
  public:
    explicit ShownMoment(std::string_view text) : kept_(comparable(text)), rest_(kept_) {}

    bool atEnd() {
        rest_ = ascii::trimmed(rest_);
        return rest_.empty();
    }

    bool readText(std::string_view literal) {
        const std::string expected = comparable(literal);
        for (const char c : expected) {
            if (c == ' ') continue;
            if (atEnd()) return true;  // the last signs may be missing
            if (rest_.front() != c) return false;
            rest_.remove_prefix(1);
        }
        return true;
    }

    std::optional<std::size_t> readName(std::span<const std::string> names) {
        if (atEnd()) return std::nullopt;
        std::optional<std::size_t> found;
        std::size_t length = 0;
        for (std::size_t i = 0; i < names.size(); ++i) {
            const std::string name = comparable(names[i]);
            if (name.size() > length && rest_.starts_with(name)) found = i, length = name.size();
        }
        rest_.remove_prefix(length);
        return found;
    }

    // As in "8 h": the number before it says all.
    bool endsWithWord() const {
        const std::string_view text = ascii::trimmed(kept_);
        return !text.empty() && (text.back() & 0x80 || std::isalpha(static_cast<unsigned char>(text.back())));
    }

    std::string_view readDigits(std::size_t most) {
        if (atEnd()) return {};
        const auto end = std::find_if_not(rest_.begin(), rest_.end(), ascii::isDigit);
        const auto digits = rest_.substr(0, std::min(most, static_cast<std::size_t>(end - rest_.begin())));
        rest_.remove_prefix(digits.size());
        return digits;
    }

  private:
    std::string kept_;
    std::string_view rest_;
};

bool isNumber(const Token& token) {
    const bool mayBeName = token.field == Field::Day || token.field == Field::Month;
    return token.field != Field::Literal && token.field != Field::Half && !(mayBeName && token.length > 2);
}

std::size_t mostDigits(Field field) {
    if (field == Field::Year) return 4;
    if (field == Field::Fraction) return 6;
    return field == Field::DayOfYear ? 3 : 2;
}

bool readNumber(ShownMoment& text, const Token& token, bool isBeforeNumber, MomentParts& parts) {
    const std::string_view digits = text.readDigits(isBeforeNumber ? token.length : mostDigits(token.field));
    if (digits.empty())
        return token.field == Field::Second || token.field == Field::Fraction ||
               (token.field == Field::Minute && text.endsWithWord());
    parts[token.field] = numberIn(token.field, digits);
    return true;
}

bool readHalf(ShownMoment& text, const std::string& picture, const DateNames& names, MomentParts& parts) {
    const std::size_t middle = picture.find('/');
    const std::array written{picture.substr(0, middle), picture.substr(middle + 1)};
    std::optional<std::size_t> half;
    if (!names.halves[0].empty()) half = text.readName(names.halves);
    if (!half) half = text.readName(written);
    if (half) parts[Field::Half] = static_cast<int>(*half);
    return half.has_value();
}

bool readMonth(ShownMoment& text, const DateNames& names, MomentParts& parts) {
    std::optional<std::size_t> month;
    for (const DateNames::Months* months : {&names.months, &names.monthsAlone, &names.shortMonths})
        if (!month) month = text.readName(*months);
    if (month) parts[Field::Month] = static_cast<int>(*month) + 1;
    return month.has_value();
}

bool readDayName(ShownMoment& text, const DateNames& names) {
    return text.readName(names.days) || text.readName(names.shortDays);
}

}  // namespace

DateTimeError DatePicture::read(std::string_view text, DateTimeKind kind, DateTime& result) const {
    const DateNames& names = formatSettings().names;
    ShownMoment shown(text);
    MomentParts parts;
    bool isDayMissing = false;  // of the week, with the signs behind it
    for (std::size_t i = 0; i < tokens_.size(); ++i) {
        const Token& token = tokens_[i];
        if (isDayMissing && token.field == Field::Literal) continue;
        isDayMissing = token.field == Field::Day && !isNumber(token) && !readDayName(shown, names);
        const bool isBeforeNumber = i + 1 < tokens_.size() && isNumber(tokens_[i + 1]);
        const bool fits = token.field == Field::Literal ? shown.readText(token.text)
                          : token.field == Field::Half  ? readHalf(shown, token.text, names, parts)
                          : isNumber(token)             ? readNumber(shown, token, isBeforeNumber, parts)
                          : token.field == Field::Month ? readMonth(shown, names, parts)
                                                        : true;
        if (!fits) return DateTimeError::Unspecified;
    }
    const bool hasDate = parts[Field::Year] && parts[Field::Month] && parts[Field::Day];
    const bool hasTime = parts[Field::Hour].has_value();
    if (!shown.atEnd() || !(kind == DateTimeKind::Time ? hasTime : hasDate))
        return DateTimeError::Unspecified;
    DateTime read;
    DateTimeError error = hasDate ? parts.makeDate(read.date) : DateTimeError::None;
    if (error == DateTimeError::None && hasTime) error = parts.makeTime(read.time);
    if (error != DateTimeError::None) return error;
    if (kind != DateTimeKind::Time) result.date = read.date;
    if (kind != DateTimeKind::Date && hasTime) result.time = read.time;
    return DateTimeError::None;
}

const DatePicture& readPicture(const std::string& text) {
    constexpr std::size_t kKept = 64;
    thread_local std::unordered_map<std::string, DatePicture> pictures;
    if (pictures.size() >= kKept) pictures.clear();
    return pictures.try_emplace(text, text).first->second;
}

}  // namespace zve
