#include "engine/expression/lexer.h"

#include <algorithm>
#include <array>
#include <cctype>

#include "ascii/ascii.h"
#include "engine/format/calendar.h"
#include "engine/format/date_reading.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

using ascii::isDigit;
bool startsName(char c) {
    return std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80) || c == '_';
}

char unescaped(char c) {
    switch (c) {
        case 'n':
            return '\n';
        case 'r':
            return '\r';
        case 't':
            return '\t';
        default:
            return c;
    }
}

// The length of the text's beginning that looks like the picture, in which 9 stands for a digit.
std::size_t matchLength(std::string_view text, std::string_view picture) {
    if (text.size() < picture.size()) return 0;
    for (std::size_t i = 0; i < picture.size(); ++i)
        if (picture[i] == '9' ? !isDigit(text[i]) : text[i] != picture[i]) return 0;
    const bool goesOn = text.size() > picture.size() && continuesName(text[picture.size()]);
    return goesOn ? 0 : picture.size();
}

std::size_t timeLength(std::string_view text) {
    for (std::string_view picture : {"99:99:99", "9:99:99", "99:99", "9:99"}) {
        std::size_t length = matchLength(text, picture);
        if (!length) continue;
        if (picture.size() > 5 && length + 1 < text.size() && text[length] == '.' &&
            isDigit(text[length + 1]))
            for (++length; length < text.size() && isDigit(text[length]);) ++length;
        return length;
    }
    return 0;
}

}  // namespace

bool continuesName(char c) {
    return startsName(c) || isDigit(c) || c == '$';
}

std::string quotedForMessage(std::string_view text) {
    constexpr std::size_t kLongest = 60;
    if (text.size() <= kLongest) return "'" + std::string(text) + "'";
    std::size_t end = kLongest;
    while (end > 0 && continuesCharacter(text[end])) --end;
    return "'" + std::string(text.substr(0, end)) + "...'";
}

std::size_t Lexer::skipBlanks(std::size_t at) const {
    while (at < text_.size()) {
        if (std::isspace(static_cast<unsigned char>(text_[at]))) {
            ++at;
        } else if (text_.substr(at, 2) == "/*") {
            const auto end = text_.find("*/", at + 2);
            if (end == std::string_view::npos) throw ExpressionError{"A comment is not closed with */."};
            at = end + 2;
        } else {
            break;
        }
    }
    return at;
}

char Lexer::following() const {
    const auto at = skipBlanks(at_);
    return at < text_.size() ? text_[at] : '\0';
}

void Lexer::next() {
    at_ = skipBlanks(at_);
    token_ = {};
    token_.begin = token_.end = at_;
    if (at_ == text_.size()) return;
    const char c = text_[at_];
    const bool fraction = c == '.' && at_ + 1 < text_.size() && isDigit(text_[at_ + 1]);
    if (c == '\'' || c == '"') {
        readText();
    } else if (isDigit(c) || fraction) {
        if (!readMoment()) readNumber();
    } else if (c == '#') {
        readColumn();
    } else if (startsName(c)) {
        while (at_ < text_.size() && continuesName(text_[at_])) ++at_;
        token_.kind = Token::Kind::Name;
        token_.text = lowerCase(text_.substr(token_.begin, at_ - token_.begin));
    } else {
        readSymbol();
    }
    token_.end = at_;
}

void Lexer::readText() {
    const char quote = text_[at_++];
    std::string value;
    while (at_ < text_.size() && text_[at_] != quote) {
        char c = text_[at_++];
        if (c == '~' && at_ < text_.size()) c = unescaped(text_[at_++]);
        value += c;
    }
    if (at_ == text_.size()) throw ExpressionError{"A text is not closed with its quotation mark."};
    ++at_;
    token_.kind = Token::Kind::Constant;
    token_.value = std::move(value);
}

void Lexer::readNumber() {
    const auto digits = [&] {
        while (at_ < text_.size() && isDigit(text_[at_])) ++at_;
    };
    digits();
    if (at_ < text_.size() && text_[at_] == '.') ++at_, digits();
    refuseDateWithPoints();
    if (at_ < text_.size() && (text_[at_] == 'e' || text_[at_] == 'E')) {
        std::size_t exponent = at_ + 1;
        if (exponent < text_.size() && (text_[exponent] == '+' || text_[exponent] == '-')) ++exponent;
        if (exponent < text_.size() && isDigit(text_[exponent])) at_ = exponent, digits();
    }
    const auto text = text_.substr(token_.begin, at_ - token_.begin);
    Value number = numberFromPlainText(text);
    if (isNull(number) || (at_ < text_.size() && continuesName(text_[at_])))
        throw ExpressionError{quotedForMessage(text_.substr(token_.begin, at_ + 1 - token_.begin)) +
                              " is not a number."};
    token_.kind = Token::Kind::Constant;
    token_.value = std::move(number);
}

// 2024-01-31, 13:05:00 and both with a blank between them.
bool Lexer::readMoment() {
    const auto rest = text_.substr(at_);
    std::size_t length = matchLength(rest, "9999-99-99");
    const bool hasDate = length > 0;
    DateTimeKind kind = hasDate ? DateTimeKind::Date : DateTimeKind::Time;
    if (!hasDate) {
        length = timeLength(rest);
    } else if (length < rest.size() && rest[length] == ' ') {
        if (const auto time = timeLength(rest.substr(length + 1))) {
            length += 1 + time;
            kind = DateTimeKind::DateTime;
        }
    }
    if (!length) return false;
    const auto text = rest.substr(0, length);
    DateTime moment;
    if (parseDateTime(text, kind, moment) != DateTimeError::None)
        throw ExpressionError{quotedForMessage(text) + (hasDate ? " is not a date." : " is not a time.")};
    at_ += length;
    token_.kind = Token::Kind::Constant;
    if (kind == DateTimeKind::Date) token_.value = moment.date;
    if (kind == DateTimeKind::Time) token_.value = moment.time;
    if (kind == DateTimeKind::DateTime) token_.value = moment;
    return true;
}

void Lexer::readColumn() {
    ++at_;
    std::int64_t number = 0;
    const auto start = at_;
    for (; at_ < text_.size() && isDigit(text_[at_]); ++at_)
        number = std::min<std::int64_t>(number * 10 + (text_[at_] - '0'), 1'000'000);
    if (at_ == start) throw ExpressionError{"A column's number must follow #."};
    token_.kind = Token::Kind::Column;
    token_.value = number;
}

void Lexer::readSymbol() {
    constexpr std::array<std::string_view, 3> kPairs = {"<>", "<=", ">="};
    const auto pair = text_.substr(at_, 2);
    const std::size_t length = std::find(kPairs.begin(), kPairs.end(), pair) != kPairs.end() ? 2 : 1;
    token_.text = text_.substr(at_, length);
    if (length == 1 && std::string_view("+-*/^(),=<>").find(text_[at_]) == std::string_view::npos)
        throw ExpressionError{"The character " + quotedForMessage(token_.text) + " has no meaning here."};
    token_.kind = Token::Kind::Symbol;
    at_ += length;
}

void Lexer::refuseDateWithPoints() const {
    if (at_ == text_.size() || text_[at_] != '.') return;
    const auto end = std::min(text_.find_first_not_of("0123456789.", at_), text_.size());
    const auto written = text_.substr(token_.begin, end - token_.begin);
    std::string dates;
    for (const Value& date : soughtValues(written, Type::Date))
        dates += (dates.empty() ? "" : " or ") + plainText(date);
    if (!dates.empty()) throw ExpressionError{"In an expression a date begins with its year: " + dates};
}

void Lexer::refuseDecimalComma() const {
    if (!token_.is(",")) return;
    std::size_t begin = token_.begin, end = token_.end;
    while (begin > 0 && isDigit(text_[begin - 1])) --begin;
    while (end < text_.size() && isDigit(text_[end])) ++end;
    if (begin == token_.begin || end == token_.end) return;
    const std::string written = std::string(text_.substr(begin, token_.begin - begin)) + '.' +
                                std::string(text_.substr(token_.end, end - token_.end));
    throw ExpressionError{"In an expression decimals stand behind a point: " + written};
}

}  // namespace zve
