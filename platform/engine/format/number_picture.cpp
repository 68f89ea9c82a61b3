#include "engine/format/number_picture.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

#include "engine/format/display_format.h"
#include "engine/format/picture_text.h"

namespace zve {
namespace {

struct Digits {
    std::string whole;
    std::string fraction;
    std::string exponent;
};

// Plain digits of the absolute value, with the given number of fraction digits.
int exponentOf(const Value& value) {
    const double size = std::fabs(toDouble(value).value_or(0));
    return size > 0 && std::isfinite(size) ? static_cast<int>(std::floor(std::log10(size))) : 0;
}

Digits digitsOf(const Value& value, int fractionDigits, int requiredDigits) {
    std::string text;
    if (const auto* real = std::get_if<double>(&value)) {
        // Behind those that it holds there is only noise: 2.1 isn't 2.1000000000000001.
        const int held = std::numeric_limits<double>::digits10 - 1 - exponentOf(value);
        std::array<char, 400> buffer;
        const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), std::fabs(*real),
                                       std::chars_format::fixed,
                                       std::min({fractionDigits, std::max(held, requiredDigits), 40}));
        text.assign(buffer.data(), end.ptr);
    } else {
        text = plainText(value);
        if (text.starts_with('-')) text.erase(0, 1);
    }
    Digits result;
    const auto point = text.find('.');
    result.whole = text.substr(0, point);
    if (point != std::string::npos) result.fraction = text.substr(point + 1);
    result.fraction.resize(static_cast<std::size_t>(fractionDigits), '0');
    if (result.whole == "0") result.whole.clear();
    return result;
}

Digits scientificDigits(const Value& value, int fractionDigits) {
    std::array<char, 80> buffer{};
    std::snprintf(buffer.data(), buffer.size(), "%.*e", std::min(fractionDigits, 40),
                  std::fabs(toDouble(value).value_or(0)));
    const std::string text = buffer.data();
    const auto mark = text.find('e');
    Digits result{text.substr(0, 1), {}, text.substr(mark + 1)};
    if (mark > 1) result.fraction = text.substr(2, mark - 2);
    result.fraction.resize(static_cast<std::size_t>(fractionDigits), '0');
    return result;
}

}  // namespace

bool startsExponent(std::string_view text) {
    return text.size() > 1 && (text[0] == '+' || text[0] == '-') && (text[1] == '0' || text[1] == '#');
}

NumberPicture::NumberPicture(std::string_view text) {
    PictureReader reader(text);
    bool afterPoint = false;
    while (!reader.atEnd()) {
        if (const auto literal = reader.readLiteral()) {
            tokens_.push_back({Token::Kind::Literal, *literal});
            continue;
        }
        const char c = reader.take();
        if (c == '0' || c == '#') {
            tokens_.push_back({afterPoint ? Token::Kind::Fraction : Token::Kind::Whole, {}, c == '0'});
            ++(afterPoint ? fractionSlots_ : wholeSlots_);
            ++slotsBehindComma_;
            if (afterPoint && c == '0') requiredFraction_ = fractionSlots_;
        } else if (c == '.' && !afterPoint && (reader.peek() == '0' || reader.peek() == '#' || wholeSlots_)) {
            if (wholeSlots_ == 0) {
                tokens_.push_back({Token::Kind::Whole, {}});
                wholeSlots_ = 1;
            }
            tokens_.push_back({Token::Kind::Point, {}});
            afterPoint = true;
        } else if (c == ',' && wholeSlots_ && !afterPoint) {
            grouped_ = true;
            slotsBehindComma_ = 0;
        } else if ((c == 'E' || c == 'e') && hasDigits() && !exponentDigits_ &&
                   startsExponent(reader.rest())) {
            exponentSign_ = reader.take() == '+';
            while (reader.peek() == '0' || reader.peek() == '#') reader.take(), ++exponentDigits_;
            tokens_.push_back({Token::Kind::Exponent, {}});
        } else {
            percents_ += c == '%';
            hasCommaBehindPoint_ |=
                c == ',' && fractionSlots_ && (reader.peek() == '0' || reader.peek() == '#');
            tokens_.push_back({Token::Kind::Literal, std::string(1, c)});
        }
    }
}

bool NumberPicture::hasDecimalComma() const {
    constexpr int kThousands = 3;
    return hasCommaBehindPoint_ || (grouped_ && !fractionSlots_ && slotsBehindComma_ != kThousands);
}

Value NumberPicture::scaled(const Value& value, int moreDigits) const {
    Value result = value;
    for (int i = 0; i < percents_; ++i) result = multiply(result, std::int64_t{100});
    return roundTo(result, fractionSlots_ + moreDigits - (exponentDigits_ ? exponentOf(result) : 0));
}

void NumberPicture::appendWhole(std::string& result, std::string_view digits) const {
    const char separator = formatSettings().thousandsSeparator;
    int slots = wholeSlots_;
    std::string padded;
    for (const Token& token : tokens_) {
        if (token.kind == Token::Kind::Literal) {
            result += token.text;
            continue;
        }
        if (token.kind != Token::Kind::Whole) break;
        // The first slot takes every digit that has no slot of its own.
        const std::size_t open = static_cast<std::size_t>(slots--);
        if (digits.size() < open && token.required)
            digits = padded = std::string(open - digits.size(), '0').append(digits);
        while (digits.size() >= open && !digits.empty()) {
            result += digits.front();
            digits.remove_prefix(1);
            if (grouped_ && !digits.empty() && digits.size() % 3 == 0) result += separator;
        }
    }
}

std::string NumberPicture::show(const Value& value) const {
    const Digits digits = exponentDigits_ ? scientificDigits(value, fractionSlots_)
                                          : digitsOf(value, fractionSlots_, requiredFraction_);
    std::string result;
    appendWhole(result, digits.whole);
    std::size_t needed = digits.fraction.find_last_not_of('0') + 1;
    std::size_t slot = 0;
    for (const Token& token : tokens_)
        if (token.kind == Token::Kind::Fraction && (++slot, token.required)) needed = std::max(needed, slot);
    slot = 0;
    bool afterPoint = false;
    for (const Token& token : tokens_) {
        const bool fraction = token.kind == Token::Kind::Fraction;
        if (token.kind == Token::Kind::Point) {
            afterPoint = true;
            if (needed || fractionSlots_ == 0) result += formatSettings().decimalPoint;
        } else if (fraction && slot < needed) {
            result += digits.fraction[slot++];
        } else if (token.kind == Token::Kind::Exponent) {
            afterPoint = true;
            std::string exponent = digits.exponent.substr(1);
            exponent.erase(0, std::min(exponent.find_first_not_of('0'), exponent.size()));
            if (exponent.size() < exponentDigits_) exponent.insert(0, exponentDigits_ - exponent.size(), '0');
            result += digits.exponent[0] == '-' ? "E-" : exponentSign_ ? "E+" : "E";
            result += exponent;
        } else if (token.kind == Token::Kind::Literal && afterPoint) {
            result += token.text;
        }
    }
    return result;
}

}  // namespace zve
