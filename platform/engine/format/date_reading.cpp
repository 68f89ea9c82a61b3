// Dates and times as a country shows them: "2026. 03. 09.", "14 h 05 min 07 s", "오후 2시 5분 7초".
#include <algorithm>
#include <array>
#include <optional>
#include <span>

#include "ascii/ascii.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

using Field = DatePicture::Field;
using Token = DatePicture::Token;

std::string comparable(std::string_view text) {
    return lowerCase(withPlainSigns(text));
}

class ShownMoment {
  public:
    explicit ShownMoment(std::string_view text) : kept_(comparable(text)), rest_(kept_) {}

    bool atEnd() {
        rest_ = ascii::trimmed(rest_);
        return rest_.empty();
    }

    bool takeText(std::string_view literal) {
        const std::string expected = comparable(literal);
        for (const char c : expected) {
            if (c == ' ') continue;
            if (atEnd()) return true;  // the last signs may be missing
            if (rest_.front() != c) return false;
            rest_.remove_prefix(1);
        }
        return true;
    }

    std::optional<std::size_t> takeName(std::span<const std::string> names) {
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

    std::string_view takeDigits(std::size_t most) {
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

struct Parts {
    std::optional<int> year, month, day, hour, minute;
    int second = 0;
    std::uint32_t microsecond = 0;
    std::optional<std::size_t> half;
};

bool takeNumber(ShownMoment& text, const Token& token, bool isBeforeNumber, Parts& parts) {
    const std::string digits(text.takeDigits(isBeforeNumber ? token.length : mostDigits(token.field)));
    if (digits.empty()) return token.field == Field::Second || token.field == Field::Fraction;
    const int number = std::stoi(digits);
    switch (token.field) {
        case Field::Year:
            parts.year = fullYear(number, digits.size());
            break;
        case Field::Month:
            parts.month = number;
            break;
        case Field::Day:
            parts.day = number;
            break;
        case Field::Hour:
            parts.hour = number;
            break;
        case Field::Minute:
            parts.minute = number;
            break;
        case Field::Second:
            parts.second = number;
            break;
        case Field::Fraction:
            parts.microsecond = static_cast<std::uint32_t>(std::stoi((digits + "000000").substr(0, 6)));
            break;
        default:
            break;
    }
    return true;
}

bool takeHalf(ShownMoment& text, const std::string& picture, const DateNames& names, Parts& parts) {
    parts.half = names.halves[0].empty() ? std::nullopt : text.takeName(names.halves);
    const std::size_t middle = picture.find('/');
    const std::array written{picture.substr(0, middle), picture.substr(middle + 1)};
    if (!parts.half) parts.half = text.takeName(written);
    return parts.half.has_value();
}

bool takeMonth(ShownMoment& text, const DateNames& names, Parts& parts) {
    std::optional<std::size_t> month;
    for (const DateNames::Months* months : {&names.months, &names.monthsAlone, &names.shortMonths})
        if (!month) month = text.takeName(*months);
    if (month) parts.month = static_cast<int>(*month) + 1;
    return month.has_value();
}

bool takeDayName(ShownMoment& text, const DateNames& names) {
    return text.takeName(names.days) || text.takeName(names.shortDays);
}

}  // namespace

DateTimeError DatePicture::read(std::string_view text, DateTimeKind kind, DateTime& result) const {
    const DateNames& names = formatSettings().names;
    ShownMoment shown(text);
    Parts parts;
    for (std::size_t i = 0; i < tokens_.size(); ++i) {
        const Token& token = tokens_[i];
        const bool isBeforeNumber = i + 1 < tokens_.size() && isNumber(tokens_[i + 1]);
        const bool fits = token.field == Field::Literal ? shown.takeText(token.text)
                          : token.field == Field::Half  ? takeHalf(shown, token.text, names, parts)
                          : isNumber(token)             ? takeNumber(shown, token, isBeforeNumber, parts)
                          : token.field == Field::Month ? takeMonth(shown, names, parts)
                                                        : takeDayName(shown, names);
        if (!fits) return DateTimeError::Unspecified;
    }
    const bool hasDate = parts.year && parts.month && parts.day, hasTime = parts.hour && parts.minute;
    if (!shown.atEnd() || !(kind == DateTimeKind::Time ? hasTime : hasDate))
        return DateTimeError::Unspecified;
    DateTime read;
    if (hasDate)
        if (const auto error = makeDate(*parts.year, *parts.month, *parts.day, read.date);
            error != DateTimeError::None)
            return error;
    if (hasTime) {
        if (parts.half && (*parts.hour < 1 || *parts.hour > 12)) return DateTimeError::Hour;
        const int hour = parts.half ? *parts.hour % 12 + static_cast<int>(*parts.half) * 12 : *parts.hour;
        if (const auto error = makeTime(hour, *parts.minute, parts.second, parts.microsecond, read.time);
            error != DateTimeError::None)
            return error;
    }
    if (kind != DateTimeKind::Time) result.date = read.date;
    if (kind != DateTimeKind::Date && hasTime) result.time = read.time;
    return DateTimeError::None;
}

}  // namespace zve
