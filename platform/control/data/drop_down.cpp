#include "control/data/drop_down.h"

#include "control/data/arrivals.h"
#include "engine/format/display_format.h"

namespace control {
namespace {

std::optional<DropDown> open(const ZVE_OBJECT& object, const ZVE_COLUMNATTRS& column,
                             KX_TRANSACTION& transaction) {
    Report::Object child(zveCreateFromLibrary(object.libraries, column.childObjectName));
    if (!child) return std::nullopt;
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(child.get());
    if (header.dataSource == ZVE_DATASOURCE::SELECT && !header.arguments.entries.empty()) return std::nullopt;
    DropDown made;
    made.column = column.columnNumber;
    made.display = static_cast<int>(child->object.columnNumber(column.displayColumn));
    made.data = static_cast<int>(child->object.columnNumber(column.dataColumn));
    if (!made.display || !made.data) return std::nullopt;
    if (header.dataSource == ZVE_DATASOURCE::SELECT) made.cursor = kxvmDbOpen(transaction, header.retrieve);
    made.list = std::make_unique<Report>(std::move(child));
    return made;
}

Codes codesOf(const DropDown& dropDown, zve::Type type) {
    std::vector<zve::Code> entries;
    const zve::Rows& rows = *dropDown.list->rows;
    for (long row = 1; row <= rows.count(); ++row)
        entries.push_back({zve::displayText(rows.value(row, dropDown.display)),
                           zve::plainText(rows.value(row, dropDown.data)), true});
    return {std::move(entries), type};
}

}  // namespace

std::vector<DropDown> OpenDropDowns(const ZVE_OBJECT& object, KX_TRANSACTION& transaction) {
    std::vector<DropDown> opened;
    for (const ZVE_BAND& band : zveGetBands(&object))
        for (const ZVE_CONTROL* control : band.controls) {
            if (zveGetControlKind(*control) != ZVE_CONTROLKIND::COLUMN) continue;
            const ZVE_COLUMNATTRS column = zveGetColumnAttrs(*control);
            if (!(column.editStyle & kDropDownChildStyle)) continue;
            if (auto made = open(object, column, transaction)) opened.push_back(std::move(*made));
        }
    return opened;
}

void FillDropDowns(Report& report, std::vector<DropDown>& dropDowns, const std::function<bool()>& goOn) {
    for (DropDown& dropDown : dropDowns) {
        if (dropDown.cursor) {
            Arrivals arrivals(*dropDown.list->rows, FilledColumns(dropDown.list->object->object), goOn);
            kxvmDbFetchRows(*dropDown.cursor, arrivals);
        }
        const zve::Type type = report.rows->column(dropDown.column).type();
        report.plan.reportCodes[dropDown.column] = codesOf(dropDown, type);
    }
}

}  // namespace control
