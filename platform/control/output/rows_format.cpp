#include "control/output/rows_format.h"

namespace control {

std::vector<zve::Value> CellsOf(const Report& report, const Columns& columns, long row) {
    std::vector<zve::Value> cells;
    cells.reserve(columns.size());
    for (const ZVE_COLUMN& column : columns)
        cells.push_back(report.placement.value({zve::Reference::Kind::Column, column.number}, row));
    return cells;
}

bool WriteRows(const Report& report, const Columns& columns, RowsFormat& format, std::string& out,
               const GoesOn& goesOn) {
    format.begin(out);
    for (long row = 1; row <= report.rows->count(); ++row) {
        format.addRow(out, CellsOf(report, columns, row));
        if (!goesOn(row, report.rows->count())) return false;
    }
    format.finish(out);
    return true;
}

}  // namespace control
