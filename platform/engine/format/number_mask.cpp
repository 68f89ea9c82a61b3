// Masks for numbers: digits are typed into a number that groups itself.
#include <algorithm>
#include <charconv>

#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"
#include "engine/format/picture_text.h"
#include "engine/format/written_value.h"

namespace zve {
namespace {

// The digits that the field shows, and how many of them stand before the caret.
struct Digits {
    bool negative = false;
    std::u32string whole;
    std::u32string fraction;
    bool inFraction = false;
    std::size_t caret = 0;

    std::u32string& part() { return inFraction ? fraction : whole; }
    void dropLeadingZeros() {
        while (whole.size() > 1 && whole.front() == U'0') {
            whole.erase(0, 1);
            if (!inFraction && caret > 0) --caret;
        }
    }
};

class NumberMask final : public EditMask {
  public:
    bool read(std::string_view text, std::size_t width);

    MaskedText show(const Value& value) const override;
    Value value(const std::u32string& text, const Value& before) const override;
    bool isEmpty(const std::u32string& text) const override { return std::ranges::none_of(text, isDigit); }
    bool isAtEnd(const MaskedText& field) const override;
    bool type(MaskedText& field, char32_t character) const override;
    void erase(MaskedText& field, bool forward) const override;
    std::size_t beside(const MaskedText& field, bool forward) const override;
    Value stepped(const MaskedText&, const Value& value, int steps) const override {
        return add(isNull(value) ? Value(std::int64_t{0}) : value, ofShown(std::int64_t{steps}));
    }
    std::string wholeText(const Value& value) const override {
        return displayText(shownNumber(value)) + std::string(static_cast<std::size_t>(percents_), '%');
    }
    Value read(const std::u32string& text, const Value& before) const override;
    std::optional<MaskedText> strayed(const MaskedText& start, std::u32string_view keys) const override;
    std::optional<std::size_t> firstPlace(const std::u32string& text) const override;

  private:
    Value shownNumber(Value value) const {
        for (int i = 0; i < percents_; ++i) value = multiply(value, std::int64_t{100});
        return value;
    }
    Value ofShown(Value number) const {
        for (int i = 0; i < percents_; ++i) number = divide(number, std::int64_t{100});
        return number;
    }
    Digits digitsOf(const std::u32string& text, std::size_t caret) const;
    MaskedText join(Digits digits) const;
    std::u32string grouped(const std::u32string& whole) const;
    bool typeDigit(Digits& digits, char32_t digit) const;
    bool hasRoomFor(const Value& number) const;

    std::u32string before_;
    std::u32string after_;
    std::size_t wholeSlots_ = 0;
    std::size_t fractionSlots_ = 0;
    std::size_t wholeZeros_ = 0;
    std::size_t fractionZeros_ = 0;
    int percents_ = 0;
    bool grouped_ = false;
};

bool NumberMask::read(std::string_view text, std::size_t width) {
    PictureReader reader(text);
    std::string before, after;
    bool inFraction = false;
    while (!reader.atEnd()) {
        const auto literal = reader.readLiteral();
        const char c = literal ? '\0' : reader.take();
        if (c == '#' || c == '0') {
            // Digits on both sides of a sign would leave nobody to say where the number ends.
            if (!after.empty()) return false;
            ++(inFraction ? fractionSlots_ : wholeSlots_);
            if (c == '0') ++(inFraction ? fractionZeros_ : wholeZeros_);
        } else if (c == '.' && !inFraction) {
            inFraction = true;
        } else if (c == ',' && !inFraction && wholeSlots_ > 0) {
            grouped_ = true;
        } else {
            percents_ += c == '%';
            std::string& aside = wholeSlots_ + fractionSlots_ > 0 ? after : before;
            aside += literal ? *literal : std::string(1, c);
        }
    }
    if (wholeSlots_ + fractionSlots_ == 0) return false;
    before_ = decodeText(before);
    after_ = decodeText(after);
    wholeSlots_ = std::max(wholeSlots_, width);
    return true;
}

Digits NumberMask::digitsOf(const std::u32string& text, std::size_t caret) const {
    Digits digits;
    const auto point = static_cast<char32_t>(formatSettings().decimalPoint);
    bool afterPoint = false;
    // Signs around the number may hold digits and points of their own.
    const std::size_t start =
        text.find(before_) == std::u32string::npos ? 0 : text.find(before_) + before_.size();
    const std::size_t end = text.ends_with(after_) ? text.size() - after_.size() : text.size();
    digits.negative = text.find(U'-') < std::max<std::size_t>(start, 1);
    for (std::size_t i = start; i < end; ++i) {
        if (text[i] == point) {
            afterPoint = true;
            if (i < caret) {
                digits.inFraction = true;
                digits.caret = 0;
            }
        } else if (isDigit(text[i])) {
            (afterPoint ? digits.fraction : digits.whole) += text[i];
            if (i < caret) ++digits.caret;
        }
    }
    return digits;
}

std::u32string NumberMask::grouped(const std::u32string& whole) const {
    std::u32string result;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        if (grouped_ && i > 0 && (whole.size() - i) % 3 == 0)
            result += static_cast<char32_t>(formatSettings().thousandsSeparator);
        result += whole[i];
    }
    return result;
}

MaskedText NumberMask::join(Digits digits) const {
    if (digits.whole.empty() && digits.fraction.find_first_not_of(U'0') == std::u32string::npos)
        return {digits.negative ? U"-" : U"", digits.negative, digits.negative};
    const std::size_t shown = std::max<std::size_t>(wholeZeros_, fractionSlots_ > 0 ? 1 : 0);
    if (digits.whole.size() < shown) {
        if (!digits.inFraction) digits.caret += shown - digits.whole.size();
        digits.whole.insert(0, shown - digits.whole.size(), U'0');
    }
    if (digits.fraction.size() < fractionZeros_) digits.fraction.resize(fractionZeros_, U'0');

    MaskedText field;
    if (digits.negative) field.text += U'-';
    field.text += before_;
    std::size_t left = digits.inFraction ? digits.whole.size() : digits.caret;
    field.caret = field.text.size();
    for (const char32_t character : grouped(digits.whole)) {
        field.text += character;
        if (left > 0 && isDigit(character) && --left == 0) field.caret = field.text.size();
    }
    if (!digits.fraction.empty() || digits.inFraction) {
        field.text += static_cast<char32_t>(formatSettings().decimalPoint);
        if (digits.inFraction) field.caret = field.text.size() + digits.caret;
        field.text += digits.fraction;
    }
    field.text += after_;
    field.anchor = field.caret;
    return field;
}

MaskedText NumberMask::show(const Value& value) const {
    if (isNull(value)) return {};
    std::string picture = "0";
    if (fractionSlots_ > 0)
        picture += "." + std::string(fractionZeros_, '0') + std::string(fractionSlots_ - fractionZeros_, '#');
    Digits digits;
    bool afterPoint = false;
    for (const char c : zve::show(shownNumber(value), picture, Type::Number).text) {
        if (c == '-') digits.negative = true;
        if (c == formatSettings().decimalPoint) afterPoint = true;
        if (isDigit(static_cast<char32_t>(c)))
            (afterPoint ? digits.fraction : digits.whole) += static_cast<char32_t>(c);
    }
    return join(digits);
}

Value NumberMask::value(const std::u32string& text, const Value&) const {
    const Digits digits = digitsOf(text, 0);
    if (digits.whole.empty() && digits.fraction.empty()) return {};
    std::string plain = digits.negative ? "-" : "";
    for (const char32_t digit : digits.whole.empty() ? std::u32string(U"0") : digits.whole)
        plain += static_cast<char>(digit);
    if (!digits.fraction.empty()) plain += '.';
    for (const char32_t digit : digits.fraction) plain += static_cast<char>(digit);
    return ofShown(numberFromPlainText(plain));
}

bool NumberMask::isAtEnd(const MaskedText& field) const {
    const Digits digits = digitsOf(field.text, field.caret);
    if (fractionSlots_ > 0) return digits.inFraction && digits.caret >= fractionSlots_;
    return digits.caret >= wholeSlots_;
}

bool NumberMask::typeDigit(Digits& digits, char32_t digit) const {
    digits.dropLeadingZeros();
    if (digits.inFraction) {
        // Zeros stand there already.
        if (digits.caret >= fractionSlots_) return false;
        if (digits.caret < digits.fraction.size())
            digits.fraction[digits.caret] = digit;
        else
            digits.fraction += digit;
    } else {
        if (digits.whole == U"0") {
            digits.whole.clear();
            digits.caret = 0;
        }
        if (digits.whole.size() >= wholeSlots_) return false;
        digits.whole.insert(digits.caret, 1, digit);
    }
    ++digits.caret;
    return true;
}

bool NumberMask::type(MaskedText& field, char32_t character) const {
    MaskedText changed = field;
    if (changed.anchor != changed.caret) erase(changed, true);
    Digits digits = digitsOf(changed.text, changed.caret);
    const FormatSettings& settings = formatSettings();
    if (isDigit(character)) {
        if (!typeDigit(digits, character)) return false;
    } else if (character == U'-') {
        digits.negative = !digits.negative;
    } else if (character == U'+') {
        digits.negative = false;
    } else if (character == static_cast<char32_t>(settings.thousandsSeparator) && !digits.inFraction) {
        return true;
    } else if (character == static_cast<char32_t>(settings.decimalPoint) || character == U'.') {
        if (fractionSlots_ == 0 || digits.inFraction) return false;
        if (digits.whole.empty()) digits.whole.assign(1, U'0');
        digits.inFraction = true;
        digits.caret = 0;
    } else {
        return false;
    }
    field = join(digits);
    return true;
}

void NumberMask::erase(MaskedText& field, bool forward) const {
    const auto [from, to] = std::minmax(field.anchor, field.caret);
    Digits digits = digitsOf(field.text, from);
    if (from == 0 && to == field.text.size()) {
        field = {};
        return;
    }
    if (from != to) {
        const Digits last = digitsOf(field.text, to);
        if (digits.inFraction == last.inFraction) {
            digits.part().erase(digits.caret, last.caret - digits.caret);
        } else {
            digits.whole.erase(digits.caret);
            digits.fraction.erase(0, last.caret);
        }
    } else if (forward && !digits.inFraction && digits.caret == digits.whole.size() &&
               !digits.fraction.empty()) {
        digits.inFraction = true;
        digits.caret = 0;
    } else if (forward) {
        if (digits.caret < digits.part().size()) digits.part().erase(digits.caret, 1);
    } else if (digits.caret > 0) {
        digits.part().erase(--digits.caret, 1);
    } else if (digits.inFraction) {
        digits.inFraction = false;
        digits.caret = digits.whole.size();
    } else {
        digits.negative = false;
    }
    field = join(digits);
}

std::size_t NumberMask::beside(const MaskedText& field, bool forward) const {
    const auto isSeparator = [&](std::size_t place) {
        return place < field.text.size() &&
               field.text[place] == static_cast<char32_t>(formatSettings().thousandsSeparator);
    };
    if (forward) return std::min(field.caret + 1 + isSeparator(field.caret), field.text.size());
    const std::size_t passed = field.caret > 1 && isSeparator(field.caret - 1) ? 2 : 1;
    return field.caret - std::min(passed, field.caret);
}

bool NumberMask::hasRoomFor(const Value& number) const {
    if (std::holds_alternative<double>(number)) return false;
    const std::string plain = plainText(number);
    const std::size_t point = std::min(plain.find('.'), plain.size());
    const std::size_t first = std::min(plain.find_first_not_of("-0"), point);
    const std::size_t last = plain.find_last_not_of('0');
    const std::size_t decimals = last == std::string::npos || last <= point ? 0 : last - point;
    return point - first <= wholeSlots_ && decimals <= fractionSlots_;
}

Value NumberMask::read(const std::u32string& text, const Value&) const {
    std::u32string bare = text;
    const std::size_t before = bare.find(before_);
    if (before != std::u32string::npos) bare.erase(before, before_.size());
    if (bare.ends_with(after_)) bare.resize(bare.size() - after_.size());
    if (percents_ > 0) std::erase(bare, U'%');
    const Value number = writtenValue(encodeText(bare), Type::Decimal);
    return isNull(number) || !hasRoomFor(number) ? Value() : ofShown(number);
}

// Letters are passed over. Digits and points that have no place, and separators where none belong, would make
// another number of it: "12.5" isn't 125.
std::optional<MaskedText> NumberMask::strayed(const MaskedText& start, std::u32string_view keys) const {
    const auto separator = static_cast<char32_t>(formatSettings().thousandsSeparator);
    MaskedText field = start;
    bool isGrouped = false;
    for (std::size_t i = 0; i < keys.size(); ++i) {
        const bool isPoint = keys[i] == U'.' || keys[i] == U',';
        const bool counts = isPoint || (i > 0 && isDigit(keys[i]));
        if (!type(field, keys[i]) && counts) return inserted(start, keys);
        const bool isSign = keys[i] == U'-' || keys[i] == U'+';
        isGrouped |= keys[i] == separator || (isSign && i > 0 && i + 1 < keys.size());
    }
    MaskedText written = inserted(start, keys);
    isGrouped |= written.text.starts_with(U'(');  // "(5)" is less than nothing
    if (!isGrouped) return std::nullopt;
    const auto same = compare(read(written.text, {}), value(field.text, {}));
    return same == std::strong_ordering::equal ? std::nullopt : std::optional(std::move(written));
}

std::optional<std::size_t> NumberMask::firstPlace(const std::u32string& text) const {
    const bool isZero = std::ranges::none_of(text, [](char32_t c) { return isDigit(c) && c != U'0'; });
    if (!isZero || isEmpty(text)) return std::nullopt;
    const std::size_t point = text.find(static_cast<char32_t>(formatSettings().decimalPoint));
    return point == std::u32string::npos ? text.size() - after_.size() : point;
}

// The width in "[currency(7)]"; the user's picture alone says nothing about it.
std::size_t widthOf(std::string_view mask) {
    constexpr std::string_view kName = "currency(";
    const std::size_t name = mask.find(kName);
    std::size_t width = mask.find('[') == std::string_view::npos ? 0 : 9;
    if (name != std::string_view::npos)
        std::from_chars(mask.data() + name + kName.size(), mask.data() + mask.size(), width);
    return std::min<std::size_t>(width, 18);
}

}  // namespace

std::unique_ptr<const EditMask> readNumberMask(std::string_view text) {
    const auto picture = editablePicture(text, Type::Number);
    auto mask = std::make_unique<NumberMask>();
    if (!picture || !mask->read(*picture, widthOf(text))) return nullptr;
    return mask;
}

}  // namespace zve
