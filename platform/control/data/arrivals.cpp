#include "control/data/arrivals.h"

#include "engine/property/letter_case.h"

namespace control {

std::vector<int> FilledColumns(const zve::Object& object) {
    std::vector<int> columns;
    for (std::size_t number = 1; number <= object.tableColumnCount(); ++number) {
        const zve::Element& column = *object.tableColumn(static_cast<long>(number));
        if (!column.has("compute") && !zve::sameName(column.value("type"), "blob"))
            columns.push_back(static_cast<int>(number));
    }
    return columns;
}

}  // namespace control
