#include "engine/object/saved_columns.h"

#include <algorithm>

namespace zve {

bool savesOnlySome(const Element& table) {
    const auto isUpdated = [](const Element& column) { return column.flag("update"); };
    return table.has("update") && !callsProcedures(table) && std::ranges::any_of(table.children, isUpdated);
}

}  // namespace zve
