#include "engine/format/date_picture.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "engine/format/display_format.h"
#include "engine/format/picture_text.h"

namespace zve {
namespace {

std::string lower(std::string_view text) {
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(),
                   [](unsigned char c) { return std::tolower(c); });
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
        if (auto literal = reader.takeLiteral()) {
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
                result += padded(twelveHours_ ? (time.hour + 11) % 12 + 1 : time.hour,
                                 std::min<std::size_t>(token.length, 2));
                break;
            case Field::Minute:
                result += padded(time.minute, token.length);
                break;
            case Field::Second:
                result += padded(time.second, std::min<std::size_t>(token.length, 2));
                break;
            case Field::Fraction:
                result += padded(static_cast<int>(time.microsecond), 6).substr(0, token.length);
                break;
            case Field::Half:
                result += halfOfDay(time, token.text, names);
                break;
        }
    }
    return result;
}

}  // namespace zve
