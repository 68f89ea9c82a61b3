#include "engine/object/column_type.h"

#include <algorithm>
#include <charconv>

#include "engine/property/letter_case.h"

namespace zve {
namespace {

struct TypeName {
    std::string_view name;
    Type type;
};

constexpr TypeName kTypeNames[] = {
    {"char", Type::String},        {"number", Type::Number}, {"datetime", Type::DateTime},
    {"date", Type::Date},          {"time", Type::Time},     {"timestamp", Type::Timestamp},
    {"blob", Type::Blob},          {"real", Type::Real},     {"decimal", Type::Decimal},
    {"ulong", Type::UnsignedLong}, {"long", Type::Long},
};

}  // namespace

ColumnType columnType(std::string_view text) {
    ColumnType result;
    const std::size_t bracket = std::min(text.find('('), text.size());
    for (const TypeName& row : kTypeNames)
        if (sameName(row.name, text.substr(0, bracket))) result.type = row.type;
    text.remove_prefix(std::min(bracket + 1, text.size()));
    std::uint32_t size = 0;
    std::from_chars(text.data(), text.data() + text.size(), size);
    if (result.type == Type::Decimal) {
        result.decimals = std::uint8_t(std::min(size, 255u));
        result.hasDecimals = !text.empty();
    } else
        result.length = size;
    return result;
}

}  // namespace zve
