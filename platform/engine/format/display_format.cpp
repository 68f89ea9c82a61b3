#include "engine/format/display_format.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <limits>
#include <unordered_map>
#include <vector>

#include "ascii/utf8.h"
#include "engine/format/calendar.h"
#include "engine/format/date_picture.h"
#include "engine/format/number_picture.h"
#include "engine/format/picture_sections.h"
#include "engine/format/picture_text.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"
#include "engine/source/converter.h"

namespace zve {
namespace {

FormatSettings& settings() {
    static FormatSettings current;
    return current;
}
std::atomic<unsigned> settingsVersion{0};

std::string generalNumber(const Value& value) {
    constexpr double kShortest = 1e15, kLongest = 1LL << std::numeric_limits<double>::digits;
    std::string text = plainText(value);
    const auto* real = std::get_if<double>(&value);
    const bool isLong = real && std::fabs(*real) >= kShortest && std::fabs(*real) <= kLongest;
    if (isLong && *real == std::trunc(*real)) {
        text = std::to_string(static_cast<std::int64_t>(*real));
    } else if (real && !isLong) {
        std::array<char, 64> buffer{};
        std::snprintf(buffer.data(), buffer.size(), "%.15g", *real + 0.0);
        text = buffer.data();
    }
    const auto point = text.find('.');
    if (point == std::string::npos) return text;
    if (std::holds_alternative<Decimal>(value)) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.size() == point + 1) text.pop_back();
    }
    if (point < text.size()) text[point] = settings().decimalPoint;
    return text;
}

// What stands beside "[general]" of a number or a text.
std::string literalText(std::string_view picture) {
    std::string result;
    for (PictureReader reader(picture); !reader.atEnd();) {
        if (const auto literal = reader.readLiteral())
            result += *literal;
        else
            result += reader.take();
    }
    return result;
}

std::string showText(std::string_view picture, std::string_view value) {
    std::string result;
    PictureReader reader(picture);
    std::size_t at = 0;
    bool hasSlots = false;
    const auto nextCharacter = [&] {
        std::size_t end = at + 1;
        while (end < value.size() && continuesCharacter(value[end])) ++end;
        const auto character = value.substr(at, end - at);
        at = end;
        return character;
    };
    while (!reader.atEnd()) {
        if (const auto literal = reader.readLiteral()) {
            result += *literal;
            continue;
        }
        const char c = reader.take();
        if (c != '@') {
            result += c;
            continue;
        }
        hasSlots = true;
        if (at >= value.size()) return value.empty() ? std::string() : result;
        result += nextCharacter();
    }
    if (hasSlots && at < value.size()) result += value.substr(at);
    return result;
}

// Old databases have letters of Windows. Where a photo stands in the place of a text, nobody can read it.
std::string inLetters(const std::string& text) {
    if (ascii::isUtf8(text, [] { return true; })) return text;
    return text.find('\0') == text.npos ? fromWindowsLetters(text) : std::string();
}

std::optional<DateTime> momentOf(const Value& value) {
    if (const auto* date = std::get_if<Date>(&value)) return DateTime{*date, {}};
    if (const auto* time = std::get_if<Time>(&value)) return DateTime{{}, *time};
    if (const auto* both = std::get_if<DateTime>(&value)) return *both;
    return std::nullopt;
}

}  // namespace

const FormatSettings& formatSettings() {
    return settings();
}

void setFormatSettings(FormatSettings changed) {
    settings() = std::move(changed);
    useAlphabetOf(settings().locale);
    ++settingsVersion;
}

std::optional<std::string> editablePicture(std::string_view format, Type type) {
    std::vector<PictureSection> sections;
    if (!splitSections(format, groupOf(type), sections) || sections.front().general) return std::nullopt;
    return sections.front().text;
}

struct DisplayFormat::Picture {
    PictureGroup group = PictureGroup::Text;
    std::vector<PictureSection> sections;
    std::vector<NumberPicture> numbers;
    std::vector<DatePicture> dates;
    DatePicture dateAlone{""}, timeAlone{""};
    bool valid = true;

    std::string showGeneral(const PictureSection& section, const std::string& value) const {
        return literalText(section.text) + value + literalText(section.behind);
    }

    const PictureSection* section(std::size_t index) const {
        return index < sections.size() ? &sections[index] : nullptr;
    }

    // Sums of doubles miss zero by a little, far behind the last digit that shows.
    bool isZero(const Value& value) const {
        constexpr int kDigitsBehind = 4;
        return toDouble(sections[0].general ? value : numbers[0].scaled(value, kDigitsBehind)) == 0;
    }

    ShownValue showNumber(const Value& value) const {
        std::size_t index = 0;
        Value shown = numbers[0].scaled(value);
        const double size = toDouble(sections[0].general ? value : shown).value_or(0);
        if (size < 0 && section(1)) index = 1;
        if (section(2) && isZero(value)) index = 2;
        const auto color = sections[index].color;
        if (sections[index].isColorOnly()) index = 0;
        const std::string sign = index == 0 && size < 0 ? "-" : "";
        if (const PictureSection& used = sections[index]; used.general)
            return {sign + showGeneral(used, generalNumber(size < 0 ? negate(value) : value)), color};
        if (index) shown = numbers[index].scaled(value);
        return {(numbers[index].hasDigits() ? sign : "") + numbers[index].show(shown), color};
    }

    ShownValue showNull() const {
        const PictureSection* used = section(group == PictureGroup::Number ? 3 : 1);
        if (!used || used->general) return {};
        if (group == PictureGroup::Text) return {showText(used->text, {}), used->color};
        return {group == PictureGroup::Number ? numbers[3].show({}) : dates[1].show({}), used->color};
    }
};

DisplayFormat::DisplayFormat(std::string_view text, Type type) {
    auto picture = std::make_unique<Picture>();
    picture->group = groupOf(type);
    picture->valid = splitSections(text, picture->group, picture->sections);
    if (!picture->valid) picture->sections.assign(1, {});
    PictureSection& first = picture->sections.front();
    if (first.text.empty() && (picture->sections.size() == 1 || first.color)) first.general = true;
    for (const PictureSection& section : picture->sections) {
        if (picture->group == PictureGroup::Number) picture->numbers.emplace_back(section.text);
        if (picture->group == PictureGroup::Moment) picture->dates.emplace_back(section.text);
    }
    if (picture->group == PictureGroup::Moment) {
        const auto alone = [&](DateTimeKind without, const std::string& usual) {
            const DatePicture rest = picture->dates.front().without(without);
            return rest.tokens().empty() ? DatePicture(usual) : rest;
        };
        picture->dateAlone = alone(DateTimeKind::Time, settings().shortDate);
        picture->timeAlone = alone(DateTimeKind::Date, settings().time);
    }
    picture_ = std::move(picture);
}

DisplayFormat::~DisplayFormat() = default;
DisplayFormat::DisplayFormat(DisplayFormat&&) noexcept = default;
DisplayFormat& DisplayFormat::operator=(DisplayFormat&&) noexcept = default;

bool DisplayFormat::isValid() const {
    return picture_->valid;
}

bool DisplayFormat::hasDecimalComma() const {
    return std::ranges::any_of(picture_->numbers, &NumberPicture::hasDecimalComma);
}

ShownValue DisplayFormat::show(const Value& value) const {
    const auto* real = std::get_if<double>(&value);
    if (isNull(value) || (real && !std::isfinite(*real))) return picture_->showNull();
    const PictureSection& first = picture_->sections.front();
    if (picture_->group == PictureGroup::Text) {
        const std::string text = displayText(value);
        return {first.general ? picture_->showGeneral(first, text) : showText(first.text, text), first.color};
    }
    if (picture_->group == PictureGroup::Number && toDouble(value)) return picture_->showNumber(value);
    const auto moment = momentOf(value);
    if (picture_->group != PictureGroup::Moment || !moment) return {displayText(value), first.color};
    if (first.general)
        return {picture_->dates.front().show(*moment) + displayText(value) +
                    DatePicture(first.behind).show(*moment),
                first.color};
    const DatePicture& picture = std::holds_alternative<Time>(value)   ? picture_->timeAlone
                                 : std::holds_alternative<Date>(value) ? picture_->dateAlone
                                                                       : picture_->dates.front();
    return {picture.show(*moment), first.color};
}

ShownValue show(const Value& value, std::string_view picture, Type type) {
    if (isStray(value, type)) return {displayText(value), {}};
    if (!isNull(value)) type = typeOf(value);
    constexpr std::size_t kKept = 64;
    thread_local std::unordered_map<std::string, DisplayFormat> formats;
    thread_local unsigned version = 0;
    if (version != settingsVersion || formats.size() >= kKept) formats.clear();
    version = settingsVersion;
    std::string key(picture);
    key += static_cast<char>(groupOf(type));
    auto found = formats.find(key);
    if (found == formats.end()) found = formats.emplace(std::move(key), DisplayFormat(picture, type)).first;
    return found->second.show(value);
}

std::string displayText(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return inLetters(*text);
    if (std::holds_alternative<double>(value) || std::holds_alternative<Decimal>(value))
        return generalNumber(value);
    const auto moment = momentOf(value);
    if (!moment) return plainText(value);
    const auto& [date, time] = *moment;
    if (std::holds_alternative<Time>(value)) return DatePicture(settings().time).show({date, time});
    const std::string day = DatePicture(settings().shortDate).show({date, time});
    return std::holds_alternative<Date>(value) ? day
                                               : day + " " + DatePicture(settings().time).show({date, time});
}

}  // namespace zve
