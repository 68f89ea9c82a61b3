#include "control/output/rows_format.h"

#include "engine/access/scope.h"
#include "engine/format/display_format.h"
#include "engine/format/noise.h"

namespace control {
namespace {

// Without the noise that comes of adding up doubles: 8098.56 for 8098.5599999999995.
zve::Value AsWritten(const zve::Value& value) {
    const auto* const real = std::get_if<double>(&value);
    const double clean = real ? zve::withoutNoise(*real) : 0;
    return real && zve::isMuchShorter(clean, *real) ? zve::Value(clean) : value;
}

// Files have no place for bytes that nobody can read.
zve::Value InLetters(const zve::Value& value) {
    const auto* const text = std::get_if<std::string>(&value);
    if (!text || text->empty()) return value;
    std::string letters = zve::displayText(value);
    return letters.empty() ? zve::Value() : zve::Value(std::move(letters));
}

}  // namespace

RowCells::RowCells(const Report& report, const Columns& columns) : report_(report) {
    const zve::Element* const table = report.object->object.first(zve::Section::TABLE);
    const bool isSelected = table && table->has("retrieve");
    const zve::ObjectScope scope(*report.object);
    for (const ShownColumn& column : columns) {
        const zve::Reference inTable{zve::Reference::Kind::Column, column.number};
        const bool isOfTable = column.dbName.find('.') != column.dbName.npos;
        sources_.push_back({column.number ? inTable : scope.findName(column.field).value_or(inTable),
                            !column.number || (isSelected && !isOfTable)});
    }
}

std::vector<zve::Value> RowCells::of(long row) const {
    std::vector<zve::Value> cells;
    cells.reserve(sources_.size());
    for (const auto& [reference, isReckoned] : sources_) {
        const zve::Value value = InLetters(report_.placement.value(reference, row));
        cells.push_back(isReckoned ? AsWritten(value) : value);
    }
    return cells;
}

bool WriteRows(const Report& report, const Columns& columns, RowsFormat& format, std::string& out,
               const GoesOn& goesOn) {
    const RowCells cells(report, columns);
    format.begin(out);
    for (long row = 1; row <= report.rows->count(); ++row) {
        format.addRow(out, cells.of(row));
        if (!goesOn(row, report.rows->count())) return false;
    }
    format.finish(out);
    return true;
}

}  // namespace control
