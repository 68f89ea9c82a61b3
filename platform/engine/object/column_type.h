// The types that a table's columns can have in an object's source: char(40), decimal(2), long …
#pragma once

#include <string_view>

#include "engine/format/value.h"

namespace zve {

constexpr std::uint32_t kAnyLength = 32766;  // of a char column whose texts may be of any length

struct ColumnType {
    Type type = Type::None;
    std::uint32_t length = 0;  // of a char column
    std::uint8_t decimals = 0;
    bool hasDecimals = false;  // else a decimal column takes any number of them
};
ColumnType columnType(std::string_view text);

}  // namespace zve
