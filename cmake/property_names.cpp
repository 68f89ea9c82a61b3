// Writes the header of the properties' names from the engine's table, so that other changes of the table
// don't make everything that names a property compile anew.
#include <iostream>

#include "engine/property/rows.h"

int main() {
    std::cout << "#pragma once\n\n#include <string_view>\n\nnamespace zve {\n\n"
                 "// One for each row of the table.\n"
                 "constexpr std::string_view PROPERTY_NAMES[] = {\n";
    for (const zve::PropertyRow& row : zve::detail::ROWS) std::cout << "    \"" << row.name << "\",\n";
    std::cout << "};\n\n}  // namespace zve\n";
}
