// Finds a property by its name, or by another spelling of it. A name in the program's own code that doesn't
// exist ends the compilation. To add a property: rows.h.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <span>
#include <string_view>

#include "engine/property/row.h"
#include "property_names.h"  // made from rows.h: it changes only with a name

namespace zve {

constexpr std::size_t PROPERTY_ROW_COUNT = std::size(PROPERTY_NAMES);

// The row of a name as the source writes it. A name that doesn't exist ends the compilation.
consteval std::uint16_t rowOf(std::string_view name) {
    for (std::size_t i = 0; i < PROPERTY_ROW_COUNT; ++i)
        if (PROPERTY_NAMES[i] == name) return std::uint16_t(i);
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
    return PROPERTY_NAMES[id.row];
}

// Whether "~t" in a value of the property begins an expression; in a plain text it is a tab.
bool partsAtSeparator(const PropertyRow* row);

std::span<const PropertyRow> propertyRows();
// The keys of a section's attributes as they follow each other: see rows.h.
std::string_view writtenOrder(Section section);
std::string_view writtenOrderInRichText(Section section);

// What the property means in a section; null when it has no place there.
const PropertyRow* propertyRow(PropertyId id, Section section);

}  // namespace zve
