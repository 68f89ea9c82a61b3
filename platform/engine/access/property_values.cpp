#include "engine/access/property_values.h"

#include <charconv>
#include <cstdint>

#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "engine/source/escape.h"
#include "engine/source/scanner.h"

namespace zve {
namespace {

struct Word {
    Choices choices;
    std::string_view given;
    std::string_view stored;
};

constexpr Word kWords[] = {
    {Choices::CASE, "any", "any"},
    {Choices::CASE, "upper", "upper"},
    {Choices::CASE, "lower", "lower"},
    {Choices::CASE, "0", "any"},
    {Choices::CASE, "1", "upper"},
    {Choices::CASE, "2", "lower"},
    {Choices::SLIDE_UP, "no", "no"},
    {Choices::SLIDE_UP, "allabove", "allabove"},
    {Choices::SLIDE_UP, "directlyabove", "directlyabove"},
    {Choices::LABEL_SHAPE, "oval", "oval"},
    {Choices::LABEL_SHAPE, "rectangle", "rectangle"},
    {Choices::LABEL_SHAPE, "roundrectangle", "roundrectangle"},
    {Choices::PITCH, "default!", "0"},
    {Choices::PITCH, "fixed!", "1"},
    {Choices::PITCH, "variable!", "2"},
    {Choices::FAMILY, "anyfont!", "0"},
    {Choices::FAMILY, "roman!", "1"},
    {Choices::FAMILY, "swiss!", "2"},
    {Choices::FAMILY, "modern!", "3"},
    {Choices::FAMILY, "script!", "4"},
    {Choices::FAMILY, "decorative!", "5"},
    {Choices::CHARSET, "ansi!", "0"},
    {Choices::CHARSET, "defaultcharset!", "1"},
    {Choices::CHARSET, "symbol!", "2"},
    {Choices::CHARSET, "maccharset!", "77"},
    {Choices::CHARSET, "shiftjis!", "128"},
    {Choices::CHARSET, "hangeul!", "129"},
    {Choices::CHARSET, "johabcharset!", "130"},
    {Choices::CHARSET, "gb2312charset!", "134"},
    {Choices::CHARSET, "chinesebig5!", "136"},
    {Choices::CHARSET, "greekcharset!", "161"},
    {Choices::CHARSET, "turkishcharset!", "162"},
    {Choices::CHARSET, "vietnamesecharset!", "163"},
    {Choices::CHARSET, "hebrewcharset!", "177"},
    {Choices::CHARSET, "arabiccharset!", "178"},
    {Choices::CHARSET, "balticcharset!", "186"},
    {Choices::CHARSET, "russiancharset!", "204"},
    {Choices::CHARSET, "thaicharset!", "222"},
    {Choices::CHARSET, "easteuropecharset!", "238"},
    {Choices::CHARSET, "oem!", "255"},
};

std::optional<std::string> word(Choices choices, std::string_view given) {
    if (choices == Choices::NAME_OR_NONE) return std::string(given.empty() ? "none" : given);
    for (const Word& word : kWords)
        if (word.choices == choices && sameName(word.given, given)) return std::string(word.stored);
    return std::nullopt;
}

std::optional<bool> yesOrNo(std::string_view given) {
    for (std::string_view yes : {"yes", "1", "true"})
        if (sameName(given, yes)) return true;
    for (std::string_view no : {"no", "0", "false"})
        if (sameName(given, no)) return false;
    return std::nullopt;
}

bool isWholeList(std::string_view text) {
    Scanner scanner(text);
    return text.starts_with('(') && scanner.parenthesised() && scanner.atEnd();
}

// Reads a number off the front of a text.
std::optional<std::int32_t> readNumber(std::string_view& text) {
    text = trimmed(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    std::int32_t number = 0;
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (problem != std::errc()) return std::nullopt;
    text.remove_prefix(std::size_t(end - text.data()));
    return number;
}

// RGB(red, green, blue)
std::optional<std::int32_t> colorOfParts(std::string_view text) {
    text.remove_prefix(3);
    text = trimmed(text);
    std::int32_t color = 0;
    for (int part = 0; part < 3; ++part) {
        if (!text.starts_with(part == 0 ? '(' : ',')) return std::nullopt;
        text.remove_prefix(1);
        const auto value = readNumber(text);
        if (!value || *value < 0 || *value > 255) return std::nullopt;
        color |= *value << (8 * part);
        text = trimmed(text);
    }
    return text == ")" ? std::optional(color) : std::nullopt;
}

std::optional<std::string> number(std::string_view given) {
    if (beginsWithName(given, "rgb")) {
        const auto color = colorOfParts(given);
        return color ? std::optional(std::to_string(*color)) : std::nullopt;
    }
    const auto value = readNumber(given);
    // Measures may come with decimals; the object keeps whole units.
    if (given.starts_with('.'))
        given.remove_prefix(std::min(given.find_first_not_of("0123456789", 1), given.size()));
    return value && given.empty() ? std::optional(std::to_string(*value)) : std::nullopt;
}

}  // namespace

std::optional<std::string> storedValue(const PropertyRow& row, std::string_view given) {
    switch (row.kind) {
        case ValueKind::TEXT:
        case ValueKind::RANGE:
        case ValueKind::EXPRESSION:
            return std::string(row.choices == Choices::KEY ? trimmed(given) : given);
        default:
            given = trimmed(given);
    }
    if (row.choices != Choices::NONE)
        if (auto known = word(row.choices, given)) return known;
    switch (row.kind) {
        case ValueKind::NUMBER:
            return number(given);
        case ValueKind::WORD:
            return row.choices == Choices::NONE ? std::optional(std::string(given)) : std::nullopt;
        case ValueKind::LIST:
            if (row.choices == Choices::ARGUMENTS && !given.starts_with('(')) return argumentsOfGrid(given);
            return isWholeList(given) ? std::optional(std::string(given)) : std::nullopt;
        default:
            break;
    }
    const auto answer = yesOrNo(given);
    if (!answer) return std::nullopt;
    if (row.kind == ValueKind::FLAG) return *answer ? "yes" : "no";
    return *answer ? "1" : "0";
}

std::string_view keywordOfValue(Choices choices, std::string_view stored) {
    for (const Word& word : kWords)
        if (word.choices == choices && word.stored == stored) return word.given;
    return {};
}

std::string toldValue(const PropertyRow& row, std::string_view stored) {
    if (row.kind == ValueKind::TOGGLE) return yesOrNo(stored).value_or(false) ? "yes" : "no";
    if (row.kind == ValueKind::RANGE) return escapeQuoted(stored);
    return storedValue(row, stored).value_or(std::string(stored));
}

}  // namespace zve
