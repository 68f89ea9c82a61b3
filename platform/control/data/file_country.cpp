#include "control/data/file_country.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"

namespace control {
namespace {

// That of the person comes first.
constexpr std::string_view kOrders[] = {"", "mm/dd/yyyy", "dd/mm/yyyy"};
constexpr std::size_t kDayFirst = 2;

// Thousands have three digits behind each separator, and none is called "0,123".
bool AreThousands(std::string_view whole, char separator) {
    const std::size_t first = whole.find(separator);
    if (first == whole.npos) return true;
    if (first == 0 || first > 3 || whole[0] == '0') return false;
    for (std::size_t at = first; at < whole.size(); at += 4)
        if (whole[at] != separator || whole.size() - at < 4 ||
            !std::ranges::all_of(whole.substr(at + 1, 3), ascii::isDigit))
            return false;
    return true;
}

zve::Value NumberWith(std::string_view written, char point) {
    const std::string text = zve::bareAmount(written);
    const std::size_t other =
        text.find_first_of(" '");  // thousands of countries that use neither sign for them
    const char separator = other != text.npos ? text[other] : point == '.' ? ',' : '.';
    const std::size_t signs = text.starts_with('-') || text.starts_with('+');
    const std::string_view digits = std::string_view(text).substr(signs);
    const std::size_t end = std::min(digits.find(point), digits.size());
    const std::string_view whole = digits.substr(0, end);
    if (!AreThousands(whole, separator)) return {};
    std::string plain(whole);
    std::erase(plain, separator);
    if (end < digits.size()) plain.append(".").append(digits.substr(end + 1));
    return zve::numberFromPlainText(text.substr(0, signs) + plain);
}

bool IsMoment(zve::Type type) {
    return type == zve::Type::Date || type == zve::Type::DateTime;
}

// Then there is only one order.
bool BeginsWithYear(std::string_view text) {
    constexpr std::size_t kDigits = 4;
    return text.size() > kDigits && std::ranges::all_of(text.substr(0, kDigits), ascii::isDigit);
}

}  // namespace

bool FileCountry::matters(zve::Type type) {
    return zve::isNumeric(type) || IsMoment(type);
}

void FileCountry::hear(std::string_view text, zve::Type type) {
    text = ascii::trimmed(text);
    if (zve::isNumeric(type)) {
        const bool hasComma = text.find(',') != text.npos;
        if (!hasComma && text.find('.') == text.npos) return;
        const bool isPoint = !zve::isNull(NumberWith(text, '.')),
                   isComma = !zve::isNull(NumberWith(text, ','));
        points_ += isPoint && !isComma;
        commas_ += isComma && !isPoint;
        hasComma_ |= hasComma;
    } else if (IsMoment(type) && !BeginsWithYear(text)) {
        for (std::size_t i = 0; i < misses_.size(); ++i)
            misses_[i] += zve::isNull(zve::parseValue(text, type, kOrders[i]));
    }
}

// Programs write points, also in countries that don't; but no program separates thousands.
char FileCountry::decimalPoint() const {
    if (points_ != commas_) return points_ > commas_ ? '.' : ',';
    const bool isOwn = hasComma_ && zve::formatSettings().decimalPoint == ',';
    return separator_ == ';' || isOwn ? ',' : '.';
}

// Who writes fractions with a comma writes the day first.
std::size_t FileCountry::dateOrder() const {
    const auto best = std::ranges::min_element(misses_);
    const bool isForeign = decimalPoint() == ',' && zve::formatSettings().decimalPoint != ',';
    if (isForeign && misses_[kDayFirst] == *best) return kDayFirst;
    return static_cast<std::size_t>(best - misses_.begin());
}

zve::Value FileCountry::read(std::string_view text, zve::Type type) const {
    if (zve::isNumeric(type)) return NumberWith(text, decimalPoint());
    return zve::parseValue(text, type, kOrders[IsMoment(type) ? dateOrder() : 0]);
}

}  // namespace control
