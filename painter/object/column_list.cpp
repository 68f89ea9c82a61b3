#include "painter/object/column_list.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr std::uint8_t kString = 1;
constexpr std::uint8_t kDecimal = 10;

struct Type {
    std::string_view name;
    std::uint8_t code;
};
constexpr Type kTypes[] = {{"string", kString},   {"number", 2}, {"datetime", 3}, {"date", 4},  {"time", 5},
                           {"decimal", kDecimal}, {"real", 11},  {"long", 12},    {"ulong", 13}};

// Takes the text up to the separator away, and the separator.
std::string_view NextPart(std::string_view& text, std::string_view separator) {
    const std::size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + separator.size(), text.size()));
    return part;
}

// 0 for a text that is no number.
std::uint32_t NumberOf(std::string_view text) {
    return static_cast<std::uint32_t>(std::strtol(std::string(text).c_str(), nullptr, 10));
}

ZVE_NEWCOLUMN ReadColumn(std::string_view text) {
    constexpr std::uint32_t kUsualLength = 8;
    ZVE_NEWCOLUMN column;
    column.name = NextPart(text, ",");
    if (text.empty()) return column;
    column.length = kUsualLength;
    column.type = pzvColumnTypeCode(NextPart(text, ","));
    const std::string_view length = NextPart(text, ",");
    if (column.type == kString && !length.empty()) column.length = NumberOf(length);
    if (column.type == kDecimal) column.decimals = static_cast<std::uint16_t>(NumberOf(NextPart(text, ",")));
    return column;
}

}  // namespace

std::vector<ZVE_NEWCOLUMN> pzvParseColumnList(std::string_view list) {
    std::vector<ZVE_NEWCOLUMN> columns;
    while (!list.empty()) columns.push_back(ReadColumn(NextPart(list, ",\\t")));
    return columns;
}

std::uint8_t pzvColumnTypeCode(std::string_view typeName) {
    const auto found = std::ranges::find(kTypes, typeName, &Type::name);
    return found == std::end(kTypes) ? kString : found->code;
}
