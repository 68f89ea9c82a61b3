#include "engine/format/picture_sections.h"

#include <algorithm>
#include <charconv>

#include "engine/format/display_format.h"
#include "engine/format/picture_text.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

constexpr std::pair<std::string_view, std::uint32_t> kColors[] = {
    {"black", 0x000000}, {"blue", 0xFF0000},  {"cyan", 0xFFFF00},   {"green", 0x00FF00},
    {"red", 0x0000FF},   {"white", 0xFFFFFF}, {"yellow", 0x00FFFF}, {"magenta", 0xFF00FF},
};

std::string bracketWord(PictureReader& reader) {
    reader.take();
    std::string word(reader.rest().substr(0, reader.rest().find(']')));
    reader.skip(word.size() + 1);
    std::ranges::transform(word, word.begin(), toLower);
    return word.substr(0, word.find('('));  // a width in parentheses only matters to edit masks
}

const std::string* settingsPicture(std::string_view word, PictureGroup group) {
    const FormatSettings& settings = formatSettings();
    if (group == PictureGroup::Number) return word == "currency" ? &settings.currency : nullptr;
    if (group == PictureGroup::Text) return nullptr;
    if (word == "shortdate" || word == "date") return &settings.shortDate;
    if (word == "longdate") return &settings.longDate;
    if (word == "time") return &settings.time;
    return nullptr;
}

std::optional<std::uint32_t> colorOf(const std::string& word) {
    for (const auto& [name, color] : kColors)
        if (name == word) return color;
    std::uint32_t number = 0;
    const auto end = word.data() + word.size();
    if (word.empty() || std::from_chars(word.data(), end, number).ptr != end) return std::nullopt;
    return number;
}

bool split(std::string_view text, PictureGroup group, std::vector<PictureSection>& sections, bool nested) {
    if (!nested) sections.emplace_back();
    PictureReader reader(text);
    while (!reader.atEnd()) {
        const auto before = reader.rest();
        if (reader.readLiteral()) {
            sections.back().end() += before.substr(0, before.size() - reader.rest().size());
        } else if (reader.peek() == ';') {
            reader.take();
            sections.emplace_back();
        } else if (reader.peek() == '[') {
            const std::string word = bracketWord(reader);
            const std::string* picture = settingsPicture(word, group);
            const auto color = colorOf(word);
            if (picture && nested) return false;
            if (picture) {
                // The picture's own sections for negative values only count when the format has none.
                const bool alone = text.find(';') == std::string_view::npos;
                const std::string own = alone ? *picture : picture->substr(0, picture->find(';'));
                if (!split(own, group, sections, true)) return false;
            } else if (color) {
                sections.back().color = color;
            } else if (word == "general") {
                sections.back().general = true;
            } else {
                return false;
            }
        } else {
            sections.back().end() += reader.take();
        }
    }
    return true;
}

}  // namespace

PictureGroup groupOf(Type type) {
    if (isNumeric(type) || type == Type::Boolean) return PictureGroup::Number;
    return type == Type::Date || type == Type::Time || type == Type::DateTime ? PictureGroup::Moment
                                                                              : PictureGroup::Text;
}

bool splitSections(std::string_view format, PictureGroup group, std::vector<PictureSection>& sections) {
    return format.size() <= kLongestPicture && split(format, group, sections, false);
}

std::string_view nameOfColor(std::uint32_t color) {
    const auto* const found =
        std::ranges::find(kColors, color, &std::pair<std::string_view, std::uint32_t>::second);
    return found == std::end(kColors) ? std::string_view() : found->first;
}

}  // namespace zve
