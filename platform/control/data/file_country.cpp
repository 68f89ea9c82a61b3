#include "control/data/file_country.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "engine/format/date_order.h"
#include "engine/format/display_format.h"
#include "engine/format/plain_signs.h"
#include "engine/format/same_value.h"
#include "engine/format/written_value.h"

namespace control {
namespace {

// That of the person comes first.
constexpr std::string_view kWritten[] = {"", "mdy", "dmy"};
constexpr std::size_t kOwn = 0, kMonthFirst = 1, kDayFirst = 2;

// Three digits stand behind each separator, in India two behind all but the last; and no thousand is called
// "0,123".
bool AreThousands(std::string_view whole, char separator) {
    constexpr std::size_t kThousand = 4, kHundred = 3;  // with the separator
    const std::size_t first = whole.find(separator), last = whole.rfind(separator);
    if (first == whole.npos) return true;
    if (first == 0 || first > 3 || whole[0] == '0' || whole.size() - last != kThousand) return false;
    const std::size_t step = first == last ? kThousand : whole.find(separator, first + 1) - first;
    if (step != kThousand && step != kHundred) return false;
    for (std::size_t at = 0; at < whole.size(); ++at) {
        const bool isSeparator = at >= first && at <= last && (at - first) % step == 0;
        if (isSeparator ? whole[at] != separator : !ascii::isDigit(whole[at])) return false;
    }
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

zve::Value MomentIn(std::string_view order, std::string_view written, zve::Type type) {
    return zve::parseValue(written, type, zve::pictureInOrder(order, written));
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

void FileCountry::hear(std::string_view text, const zve::Column& column) {
    text = ascii::trimmed(text);
    const zve::Type type = column.type();
    if (zve::isNumeric(type)) {
        const std::size_t sign = text.find_first_of(".,");
        if (sign == text.npos) return;
        hasComma_ |= text.find(',') != text.npos;
        const zve::Value point = NumberWith(text, '.'), comma = NumberWith(text, ',');
        if (zve::isNull(point) || zve::isNull(comma)) {
            certain_.points += !zve::isNull(point);
            certain_.commas += !zve::isNull(comma);
            return;
        }
        if (ambiguous_.empty()) ambiguous_ = text;
        constexpr std::uint8_t kDigits = 3;  // behind a sign that may part thousands
        const char used = text[sign], other = used == '.' ? ',' : '.';
        // Nobody who writes fractions with commas, and parts cells with semicolons, parts thousands so.
        const bool isFraction = separator_ == ';' && used == ',' &&
                                zve::formatSettings().decimalPoint == ',' &&
                                column.decimals().value_or(0) > 0;
        if (isFraction)
            ++likely_.of(used);
        else if (!column.fitting(used == '.' ? point : comma))
            ++likely_.of(other);
        else if (column.decimals() == kDigits)
            ++likely_.of(used);
        else if (column.decimals() && *column.decimals() < kDigits &&
                 used != zve::formatSettings().decimalPoint)
            ++likely_.of(other);  // nobody writes a third digit for amounts of two
    } else if (IsMoment(type)) {
        hearDate(text, type);
    }
}

void FileCountry::hearDate(std::string_view text, zve::Type type) {
    const std::string date = zve::withPlainSigns(text);
    if (BeginsWithYear(date)) return;
    hasWrittenDate_ = true;
    std::array<zve::Value, kOrders> meant;
    for (std::size_t order = 0; order < kOrders; ++order) {
        meant[order] = MomentIn(kWritten[order], date, type);
        misses_[order] += zve::isNull(meant[order]);
    }
    const bool isAmbiguous = !zve::SameValue()(meant[kMonthFirst], meant[kDayFirst]);
    if (isAmbiguous && date_.text.empty()) date_ = {std::string(text), std::move(meant)};
}

// They write points, also in countries that don't, and separate no thousands. Tabs stand also between what
// people copy.
bool FileCountry::isOfProgram() const {
    return separator_ != ';' && !hasComma_ && (separator_ == ',' || !hasWrittenDate_);
}

char FileCountry::decimalPoint() const {
    if (certain_.more()) return certain_.more();
    // Whoever parts cells with commas has none in his fractions, whatever the columns hold.
    if (likely_.more() && separator_ != ',') return likely_.more();
    return isOfProgram() ? '.' : zve::formatSettings().decimalPoint;
}

std::vector<std::string> FileCountry::guesses() const {
    std::vector<std::string> told;
    const auto tell = [&](const std::string& text, const std::string& meant, const char* others) {
        told.push_back('"' + text + "\" was read as " + meant + ", and the other " + others +
                       " in the same way.");
    };
    // Nobody wonders at a point of programs that he writes himself, or that stands between commas.
    const bool isPlain = isOfProgram() && decimalPoint() == '.' &&
                         (separator_ == ',' || zve::formatSettings().decimalPoint == '.');
    if (!ambiguous_.empty() && !certain_.more() && !isPlain)
        tell(ambiguous_, zve::displayText(NumberWith(ambiguous_, decimalPoint())), "numbers");
    const bool isCertain = misses_[kMonthFirst] != misses_[kDayFirst] || certain_.more() == ',';
    const zve::Value& date = date_.meant[dateOrder()];
    const auto isIn = [&](std::size_t order) { return zve::SameValue()(date, date_.meant[order]); };
    // Nobody wonders at his own order, unless the file looks like one of another country.
    const bool isExpected = isIn(kOwn) && (isIn(kDayFirst) || certain_.more() || separator_ != ';');
    // Its month is a word there.
    const std::string meant = zve::show(date, zve::formatSettings().longDate, zve::Type::Date).text;
    if (!isCertain && !isExpected) tell(date_.text, meant, "dates");
    return told;
}

// Who writes fractions with a comma writes the day first, and parts cells with semicolons. But others do
// that, too: semicolons alone decide only where the person's own order makes no dates.
std::size_t FileCountry::dateOrder() const {
    const auto best = std::ranges::min_element(misses_);
    const bool hasCommas = certain_.more() ? certain_.more() == ',' : separator_ == ';';
    const bool isOwnWay =
        best == misses_.begin() && (zve::formatSettings().decimalPoint == ',' || certain_.more() != ',');
    if (hasCommas && !isOwnWay && misses_[kDayFirst] == *best) return kDayFirst;
    return static_cast<std::size_t>(best - misses_.begin());
}

zve::Value FileCountry::read(std::string_view text, zve::Type type) const {
    if (zve::isNumeric(type)) return NumberWith(text, decimalPoint());
    if (type == zve::Type::Time) return zve::parseValue(zve::withPlainSigns(text), type);
    if (!IsMoment(type)) return zve::parseValue(text, type);
    zve::Value moment = MomentIn(kWritten[dateOrder()], zve::writtenAsDate(text), type);
    return zve::isCenturyUnsure(text, moment) ? zve::Value() : moment;
}

std::string FileCountry::plainText(std::string text, zve::Type type) const {
    const zve::Value value = read(ascii::trimmed(text), type);
    // 000037 may be what an entry of a list is called.
    const bool isPlain = zve::isNumeric(type) && zve::SameValue()(zve::numberFromPlainText(text), value);
    return isPlain || zve::isNull(value) ? text : zve::plainText(value);
}

}  // namespace control
