// Which columns of an object's table come into the database when its rows are saved.
#pragma once

#include "engine/object/model.h"

namespace zve {

// They save what is typed, whatever the table's own columns are.
inline bool callsProcedures(const Element& table) {
    return table.has("update.method") || table.has("insert.method");
}

// Keys are, at least with new rows.
inline bool isSaved(const Element& column) {
    return column.flag("update") || column.flag("key");
}

}  // namespace zve
