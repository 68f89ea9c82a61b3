#pragma once
// Finds properties by their names.

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <string_view>

#include "engine/property/rows.h"

namespace zve {

constexpr std::size_t PROPERTY_ROW_COUNT = std::size(detail::ROWS);

// The row of a name as the source writes it. A name that doesn't exist ends the compilation.
consteval std::uint16_t rowOf(std::string_view name) {
    for (std::size_t i = 0; i < PROPERTY_ROW_COUNT; ++i)
        if (detail::ROWS[i].name == name) return std::uint16_t(i);
    throw "no such property";
}

// A property's name as a number. Made from a literal it is checked and found while compiling.
struct PropertyId {
    std::uint16_t row = 0xFFFF;

    constexpr PropertyId() = default;
    constexpr explicit PropertyId(std::uint16_t number) : row(number) {}
    // With an assignment in its body instead, GCC 12 loses the number when it optimises.
    consteval PropertyId(const char* name) : row(rowOf(name)) {}

    constexpr bool known() const { return row != 0xFFFF; }
    constexpr bool operator==(const PropertyId&) const = default;
};

// The property of a name in any letter case, other spellings included; not known() when there is none.
PropertyId findProperty(std::string_view name);

constexpr std::string_view nameOf(PropertyId id) {
    return detail::ROWS[id.row].name;
}

// Whether "~t" in a value of the property begins an expression; in a plain text it is a tab.
bool partsAtSeparator(const PropertyRow* row);

// What the property means in a section; null when it has no place there.
const PropertyRow* propertyRow(PropertyId id, Section section);

}  // namespace zve
