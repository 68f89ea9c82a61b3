#include "control/data/drop_down.h"

#include <algorithm>

#include "control/criteria/criteria.h"
#include "control/data/arrivals.h"
#include "control/data/retrieval_statement.h"
#include "control/data/sort_and_filter.h"
#include "control/edit/tab_order.h"
#include "control/shown_values.h"
#include "engine/format/display_format.h"
#include "engine/iterator/edit_options.h"
#include "engine/source/saved_rows_refit.h"

namespace control {

namespace {

std::map<ListSource, ZVE_COLUMNATTRS> ColumnsWithList(const ZVE_OBJECT& object) {
    std::map<ListSource, ZVE_COLUMNATTRS> found;
    for (const ZVE_BAND& band : zveGetBands(&object))
        for (const ZVE_CONTROL* control : band.controls) {
            if (zveGetControlKind(*control) != ZVE_CONTROLKIND::COLUMN) continue;
            const ZVE_COLUMNATTRS column = zveGetColumnAttrs(*control);
            if (column.editStyle & kDropDownChildStyle) found.emplace(ListSourceOf(column), column);
        }
    return found;
}

std::optional<DropDown> Open(const std::vector<std::string>& libraries, const ZVE_COLUMNATTRS& column,
                             KX_TRANSACTION* transaction) {
    DropDown made;
    made.source = ListSourceOf(column);
    Report::Object child(zveCreateFromLibrary(libraries, made.source.report));
    if (!child) return std::nullopt;
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(child.get());
    made.display = static_cast<int>(child->object.columnNumber(made.source.display));
    made.data = static_cast<int>(child->object.columnNumber(made.source.data));
    if (!made.display || !made.data) return std::nullopt;
    const bool isWanted = column.editStyle & zve::CHILD_AUTO_RETRIEVE;  // otherwise its owner fills it
    if (isWanted && transaction && HasSource(header) && header.arguments.entries.empty()) {
        made.saved = SavedSince(header.retrieve, kxvmDbDialect(*transaction));
        made.cursor = OpenRows(*transaction, *child, {}, {}, made.error);
    }
    made.list = std::make_unique<Report>(std::move(child));
    return made;
}

}  // namespace

std::optional<DropDown> OpenDropDown(const ZVE_OBJECT& object, const ListSource& source,
                                     KX_TRANSACTION* transaction) {
    const auto columns = ColumnsWithList(object);
    const auto column = columns.find(source);
    if (column == columns.end() || !object.object.tableColumn(source.column)) return std::nullopt;
    return Open(object.libraries, column->second, transaction);
}

KX_DBFETCHED FetchDropDown(KX_DBCURSOR& cursor, Report& list, const MayGoOn& goesOn) {
    kxvmDbWhileWaiting(cursor, goesOn);
    Arrivals arrivals(*list.rows, zve::filledColumns(list.object->object), goesOn);
    const KX_DBFETCHED fetched = kxvmDbFetchRows(cursor, arrivals);
    list.rows->tellArrived();
    ArrangeRows(list, goesOn);
    return fetched;
}

std::string TextInList(const Report& list, int column, const zve::Value& value) {
    const Item* const item = ItemOf(list, column);
    return item ? zve::show(value, item->usual().format, item->type).text : zve::displayText(value);
}

Codes CodesOf(const DropDown& dropDown, zve::Type type, const MayGoOn& goesOn) {
    const std::shared_ptr<const zve::Rows> rows = dropDown.list->rows;
    std::vector<zve::Code> entries;
    entries.reserve(static_cast<std::size_t>(rows->count()));
    for (long row = 1; row <= rows->count() && goesOn(); ++row)
        entries.push_back({TextInList(*dropDown.list, dropDown.display, rows->value(row, dropDown.display)),
                           zve::plainText(rows->value(row, dropDown.data)), true});
    return {std::move(entries), type, goesOn};
}

ListSources ListSourcesOf(const ZVE_OBJECT& object) {
    ListSources sources;
    for (const auto& [source, column] : ColumnsWithList(object)) sources.insert(source);
    return sources;
}

std::vector<DropDown> OpenDropDowns(const ZVE_OBJECT& object, KX_TRANSACTION& transaction) {
    std::vector<DropDown> opened;
    for (const ListSource& source : ListSourcesOf(object))
        if (auto made = OpenDropDown(object, source, &transaction)) opened.push_back(std::move(*made));
    return opened;
}

std::string ShareDropDowns(const Report& from, Report& to, KX_TRANSACTION* transaction,
                           const MayGoOn& goesOn) {
    std::vector<DropDown> others;
    std::string missing;
    for (const ListSource& source : ListSourcesOf(*to.object)) {
        const auto codes = from.plan.reportCodes.find(source);
        if (codes != from.plan.reportCodes.end() && !codes->second.entries().empty())
            to.plan.reportCodes[source] = codes->second.as(to.rows->column(source.column).type(), goesOn);
        else if (auto made = OpenDropDown(*to.object, source, transaction))
            others.push_back(std::move(*made));
        else if (!source.report.empty() && missing.empty())
            missing = "The list " + source.report + " can't be read.";
    }
    const std::string unread = FillDropDowns(to, others, goesOn);
    return missing.empty() ? unread : missing;
}

std::string FillDropDowns(Report& report, std::vector<DropDown>& dropDowns, const MayGoOn& goesOn) {
    std::string error;
    for (DropDown& dropDown : dropDowns) {
        std::string reason = dropDown.error;
        if (dropDown.cursor && FetchDropDown(*dropDown.cursor, *dropDown.list, goesOn) == KXDB_FAILED)
            reason = kxvmDbCursorError(*dropDown.cursor).text;
        if (error.empty() && !reason.empty())
            error = "Not all rows of the list " + dropDown.source.report + " came: " + reason;
        // Its owner may have filled it before.
        if (!dropDown.cursor && !dropDown.list->rows->count()) continue;
        const zve::Type type = report.rows->column(dropDown.source.column).type();
        report.plan.reportCodes[dropDown.source] = CodesOf(dropDown, type, goesOn);
    }
    return error;
}

}  // namespace control

std::vector<zve::Code> zveListEntries(const ZVE_CONTROL& field, const std::vector<std::string>& libraries,
                                      KX_TRANSACTION* transaction) {
    const auto list = control::Open(libraries, zveGetColumnAttrs(field), transaction);
    if (!list) return {};
    if (list->cursor) control::FetchDropDown(*list->cursor, *list->list, [] { return true; });
    return control::CodesOf(*list, zve::Type::String).entries();
}
