#include "control/output/workbook_format.h"

#include <algorithm>

#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"
#include "engine/format/number_picture.h"
#include "engine/format/picture_sections.h"
#include "engine/format/picture_text.h"

namespace control {
namespace {

constexpr const char* kGeneral = "General";

// What stands for itself needs quotes there, but for a few signs.
class Code {
  public:
    explicit Code(std::string_view plain) : plain_(plain) {}

    void add(std::string_view part) {
        endText();
        code_ += part;
    }
    void addText(std::string_view text) { text_ += text; }
    // Of a second. It only shows behind a point there, which looks like that of the reader's country.
    void addFraction(std::size_t digits) {
        if (!code_.ends_with('s') || text_.size() != 1) return;
        text_.clear();
        code_.append(".").append(digits, '0');
    }
    std::string finish() {
        endText();
        return code_;
    }

  private:
    void endText() {
        const bool isPlain = text_.find_first_not_of(plain_) == text_.npos;
        std::erase(text_, '"');
        code_ += isPlain ? text_ : '"' + text_ + '"';
        text_.clear();
    }

    std::string_view plain_;
    std::string code_, text_;
};

bool BeginsWithDigit(std::string_view picture) {
    return picture.starts_with('0') || picture.starts_with('#');
}

std::string NumberCode(std::string_view picture) {
    Code code(" $-+()");
    bool hasDigits = false, hasPoint = false;
    for (zve::PictureReader reader(picture); !reader.atEnd();) {
        if (const auto literal = reader.readLiteral()) {
            code.addText(*literal);
            continue;
        }
        const bool isDigit = BeginsWithDigit(reader.rest());
        const char sign = reader.take();
        const bool isBeforeDigit = BeginsWithDigit(reader.rest());
        if (isDigit || sign == '%') {
            code.add({&sign, 1});
            hasDigits |= isDigit;
        } else if (sign == '.' && !hasPoint && (hasDigits || isBeforeDigit)) {
            // A point without a digit behind it would still show.
            const bool mayBeAlone = reader.peek() == '#';
            code.add(mayBeAlone ? ".0" : ".");
            reader.skip(mayBeAlone);
            hasPoint = true;
        } else if (sign == ',' && hasDigits && !hasPoint) {
            if (isBeforeDigit) code.add(",");  // elsewhere it would leave out thousands
        } else if ((sign == 'E' || sign == 'e') && hasDigits && zve::startsExponent(reader.rest())) {
            code.add("E");
        } else {
            code.addText({&sign, 1});
        }
    }
    return code.finish();
}

// The length of ".##" there, unless other digits need its point.
std::size_t OpenFraction(std::string_view format, std::size_t at) {
    const std::size_t end = std::min(format.find_first_not_of('#', at + 1), format.size());
    const bool isNeeded = end < format.size() && std::string_view("0Ee").find(format[end]) != format.npos;
    const bool isBehindDigit = at > 0 && BeginsWithDigit(format.substr(at - 1));
    return format[at] == '.' && end > at + 1 && isBehindDigit && !isNeeded ? end - at : 0;
}

std::string NumberCode(const zve::PictureSection& section) {
    if (!section.general && !section.text.empty()) return NumberCode(section.text);
    return section.general ? NumberCode(section.text) + kGeneral + NumberCode(section.behind) : "";
}

std::string NumberCodes(std::vector<zve::PictureSection> sections) {
    constexpr std::size_t kSigns = 3;  // positive, negative, zero; texts stand behind them there, and no null
    zve::PictureSection& first = sections.front();
    first.general |= first.text.empty() && (sections.size() == 1 || first.color);
    std::string codes;
    for (std::size_t i = 0; i < std::min(sections.size(), kSigns); ++i) {
        const zve::PictureSection& section = sections[i];
        const std::string_view color = section.color ? zve::nameOfColor(*section.color) : "";
        if (i) codes += ';';
        if (!color.empty()) codes.append("[").append(color).append("]");
        if (i == 1 && section.isColorOnly()) codes += '-';
        codes += NumberCode(section.isColorOnly() ? first : section);
    }
    return codes;
}

std::string MomentCode(const zve::DatePicture& picture) {
    using Field = zve::DatePicture::Field;
    Code code(" -.,:");
    for (const auto& [field, length, text] : picture.tokens()) {
        const auto add = [&](char letter, std::size_t most) {
            code.add(std::string(std::min(length, most), letter));
        };
        switch (field) {
            case Field::Literal:
                code.addText(text);
                break;
            case Field::Day:
                add('d', 4);
                break;
            case Field::Month:
                add('m', 4);
                break;
            case Field::Year:
                code.add(length > 2 ? "yyyy" : "yy");
                break;
            case Field::DayOfYear:
                return {};
            case Field::Hour:
                add('h', 2);
                break;
            case Field::Minute:
                add('m', 2);
                break;
            case Field::Second:
                add('s', 2);
                break;
            case Field::Fraction:
                code.addFraction(std::min<std::size_t>(length, 3));
                break;
            case Field::Half:
                code.add(length > 3 ? "AM/PM" : "A/P");
                break;
        }
    }
    return code.finish();
}

// Dates have no time to show, and times no date.
std::string MomentCode(const zve::PictureSection& section, zve::Type type) {
    const zve::FormatSettings& settings = zve::formatSettings();
    const std::string usual = type == zve::Type::Date   ? settings.shortDate
                              : type == zve::Type::Time ? settings.time
                                                        : settings.shortDate + ' ' + settings.time;
    zve::DatePicture picture(section.text);
    if (type == zve::Type::Date) picture = picture.without(zve::DateTimeKind::Time);
    if (type == zve::Type::Time) picture = picture.without(zve::DateTimeKind::Date);
    const std::string code = section.general ? std::string() : MomentCode(picture);
    return code.empty() ? MomentCode(zve::DatePicture(usual)) : code;
}

}  // namespace

std::string WorkbookFormat(std::string_view format, zve::Type type) {
    constexpr std::size_t kLongest = 255;
    const zve::PictureGroup group = zve::groupOf(type);
    if (group == zve::PictureGroup::Text) return kGeneral;
    std::vector<zve::PictureSection> sections;
    if (!zve::splitSections(format, group, sections)) sections.assign(1, {});
    const std::string code =
        group == zve::PictureGroup::Moment ? MomentCode(sections.front(), type) : NumberCodes(sections);
    return code.size() <= kLongest ? code : format.empty() ? kGeneral : WorkbookFormat({}, type);
}

std::optional<WholeNumbers> WholeNumbersIn(std::string_view format) {
    WholeNumbers whole;
    bool isFirst = true;  // of the sections: most numbers show in it
    for (zve::PictureReader reader(format); !reader.atEnd();) {
        const std::string_view rest = reader.rest();
        if (const std::size_t length = OpenFraction(format, format.size() - rest.size())) {
            reader.skip(length);
            if (isFirst) whole.fraction = static_cast<int>(length) - 1;
            continue;
        }
        const char sign = reader.readLiteral() ? '"' : reader.take();
        whole.format += rest.substr(0, rest.size() - reader.rest().size());
        isFirst &= sign != ';';
        whole.percents += isFirst && sign == '%';
    }
    return whole.fraction ? std::optional(std::move(whole)) : std::nullopt;
}

}  // namespace control
