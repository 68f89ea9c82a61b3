// The columns that a request for a new object lists as text.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct PZV_LISTEDCOLUMN {
    std::string name;
    std::uint8_t type = 0;  // the engine's column type; 0: the text names none
    std::uint32_t length = 0;
    std::uint16_t decimals = 0;
    bool operator==(const PZV_LISTEDCOLUMN&) const = default;
};

// "name,type,length,decimals" for each column, separated by a comma, a backslash and a "t".
std::vector<PZV_LISTEDCOLUMN> pzvParseColumnList(std::string_view list);
// An unknown type is a string's.
std::uint8_t pzvColumnTypeCode(std::string_view typeName);
