// Rows out of files: texts between commas, semicolons or tabs, and XML documents.
#pragma once

#include "control/report.h"

namespace control {

struct Imported {
    long rows = 0;
    std::string error;  // then nothing came in
};

// Behind the other rows, as new ones. A first line with the columns' names says what stands where; without it
// the cells are in the object's order.
Imported ImportTexts(Report& report, std::string_view file);
// Shaped as the object's import template says, or else with elements named like the columns.
Imported ImportXml(Report& report, std::string_view file);

}  // namespace control
