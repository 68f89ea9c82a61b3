#include "views/preview/designed_rows.h"

#include <algorithm>

#include "painter/parts/design.h"

namespace preview {

bool DesignedRows::comeLike(const DesignedRows& other) const {
    const auto alike = [](const PZV_TABLECOLUMN& one, const PZV_TABLECOLUMN& another) {
        return one.number == another.number && one.type == another.type && one.decimals == another.decimals;
    };
    return table.dataSource == other.table.dataSource && table.retrieve == other.table.retrieve &&
           table.arguments == other.table.arguments &&
           std::ranges::equal(table.columns, other.table.columns, alike);
}

bool DesignedRows::areArrangedLike(const DesignedRows& other) const {
    return table.filter == other.table.filter && table.sort == other.table.sort && groups == other.groups;
}

DesignedRows RowsOf(const ZVE_OBJECT& design) {
    DesignedRows rows{pzvReadTableDefinition(&design), {}};
    for (const ZVE_BAND& band : zveGetBands(&design))
        if (band.kind == ZVE_BANDKIND::GROUP_HEADER) rows.groups.emplace_back(band.group.by, band.group.sort);
    while (!rows.groups.empty() && rows.groups.back().second.empty()) rows.groups.pop_back();
    return rows;
}

}  // namespace preview
