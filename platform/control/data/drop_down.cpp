#include "control/data/drop_down.h"

#include <algorithm>

#include "control/criteria/criteria.h"
#include "control/data/arrivals.h"
#include "control/data/retrieval_statement.h"
#include "control/data/sort_and_filter.h"
#include "engine/format/display_format.h"
#include "engine/iterator/edit_options.h"
#include "engine/source/saved_rows_refit.h"

namespace control {

std::optional<DropDown> OpenDropDown(const ZVE_OBJECT& object, const ZVE_COLUMNATTRS& column,
                                     KX_TRANSACTION* transaction) {
    if (!(column.editStyle & kDropDownChildStyle) || !object.object.tableColumn(column.columnNumber))
        return std::nullopt;
    Report::Object child(zveCreateFromLibrary(object.libraries, column.childObjectName));
    if (!child) return std::nullopt;
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(child.get());
    DropDown made;
    made.name = column.childObjectName;
    made.column = column.columnNumber;
    made.display = static_cast<int>(child->object.columnNumber(column.displayColumn));
    made.data = static_cast<int>(child->object.columnNumber(column.dataColumn));
    if (!made.display || !made.data) return std::nullopt;
    const bool isWanted = column.editStyle & zve::CHILD_AUTO_RETRIEVE;  // otherwise its owner fills it
    if (isWanted && transaction && HasSource(header) && header.arguments.entries.empty())
        made.cursor = OpenRows(*transaction, *child, {}, {}, made.error);
    made.list = std::make_unique<Report>(std::move(child));
    return made;
}

KX_DBFETCHED FetchDropDown(KX_DBCURSOR& cursor, Report& list, const MayGoOn& goesOn) {
    kxvmDbWhileWaiting(cursor, goesOn);
    Arrivals arrivals(*list.rows, zve::filledColumns(list.object->object), goesOn);
    const KX_DBFETCHED fetched = kxvmDbFetchRows(cursor, arrivals);
    list.rows->tellArrived();
    ArrangeRows(list, goesOn);
    return fetched;
}

Codes CodesOf(const DropDown& dropDown, zve::Type type, const MayGoOn& goesOn) {
    const std::shared_ptr<const zve::Rows> rows = dropDown.list->rows;
    std::vector<zve::Code> entries;
    entries.reserve(static_cast<std::size_t>(rows->count()));
    for (long row = 1; row <= rows->count() && goesOn(); ++row)
        entries.push_back({zve::displayText(rows->value(row, dropDown.display)),
                           zve::plainText(rows->value(row, dropDown.data)), true});
    return {std::move(entries), type, goesOn};
}

namespace {

std::vector<ZVE_COLUMNATTRS> ColumnsWithList(const ZVE_OBJECT& object) {
    std::vector<ZVE_COLUMNATTRS> found;
    for (const ZVE_BAND& band : zveGetBands(&object))
        for (const ZVE_CONTROL* control : band.controls) {
            if (zveGetControlKind(*control) != ZVE_CONTROLKIND::COLUMN) continue;
            ZVE_COLUMNATTRS column = zveGetColumnAttrs(*control);
            if (column.editStyle & kDropDownChildStyle) found.push_back(std::move(column));
        }
    return found;
}

}  // namespace

ListSources ListSourcesOf(const ZVE_OBJECT& object) {
    ListSources sources;
    for (const ZVE_COLUMNATTRS& column : ColumnsWithList(object))
        sources[column.columnNumber] = {std::string(column.childObjectName),
                                        std::string(column.displayColumn), std::string(column.dataColumn)};
    return sources;
}

std::vector<DropDown> OpenDropDowns(const ZVE_OBJECT& object, KX_TRANSACTION& transaction) {
    std::vector<DropDown> opened;
    for (const ZVE_COLUMNATTRS& column : ColumnsWithList(object))
        if (auto made = OpenDropDown(object, column, &transaction)) opened.push_back(std::move(*made));
    return opened;
}

void ShareDropDowns(const Report& from, Report& to, KX_TRANSACTION* transaction, const MayGoOn& goesOn) {
    std::vector<DropDown> others;
    const std::vector<ZVE_COLUMNATTRS> known = ColumnsWithList(*from.object);
    for (const ZVE_COLUMNATTRS& column : ColumnsWithList(*to.object)) {
        const bool isSame = std::ranges::any_of(known, [&](const ZVE_COLUMNATTRS& other) {
            return column.columnNumber == other.columnNumber &&
                   column.childObjectName == other.childObjectName &&
                   column.displayColumn == other.displayColumn && column.dataColumn == other.dataColumn;
        });
        const auto codes = from.plan.reportCodes.find(column.columnNumber);
        const bool isKnown = codes != from.plan.reportCodes.end() && !codes->second.entries().empty();
        if (isSame && isKnown)
            to.plan.reportCodes[column.columnNumber] = codes->second;
        else if (auto made = OpenDropDown(*to.object, column, transaction))
            others.push_back(std::move(*made));
    }
    FillDropDowns(to, others, goesOn);
}

std::string FillDropDowns(Report& report, std::vector<DropDown>& dropDowns, const MayGoOn& goesOn) {
    std::string error;
    for (DropDown& dropDown : dropDowns) {
        std::string reason = dropDown.error;
        if (dropDown.cursor && FetchDropDown(*dropDown.cursor, *dropDown.list, goesOn) == KXDB_FAILED)
            reason = kxvmDbCursorError(*dropDown.cursor).text;
        if (error.empty() && !reason.empty())
            error = "Not all rows of the list " + dropDown.name + " came: " + reason;
        // Its owner may have filled it before.
        if (!dropDown.cursor && !dropDown.list->rows->count()) continue;
        const zve::Type type = report.rows->column(dropDown.column).type();
        report.plan.reportCodes[dropDown.column] = CodesOf(dropDown, type, goesOn);
    }
    return error;
}

}  // namespace control
