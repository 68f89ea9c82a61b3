// What a design says of its rows: where they come from, which ones show and how they are ordered.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "painter/object/object_definition.h"

namespace preview {

struct DesignedRows {
    PZV_TABLEDEF table;
    // By what groups are sorted, and the ones around them.
    std::vector<std::pair<std::vector<std::string>, std::vector<ZVE_SORTKEY>>> groups;

    // The database would give the same ones for both. All else is up to the control.
    bool comeLike(const DesignedRows& other) const;
    bool areArrangedLike(const DesignedRows& other) const;
};
DesignedRows RowsOf(const ZVE_OBJECT& design);

}  // namespace preview
