// The table of an object: where its rows come from and go to, and its columns.
#include <algorithm>

#include "painter/rebuild.h"

namespace {

// What a column shows that has no name: its expression, or its place in the database without the table.
std::string_view ShortName(const ZVE_COLUMN& column) {
    if (!column.computeExpression.empty()) return column.computeExpression;
    std::size_t end = column.dbName.rfind('.');
    if (end == std::string_view::npos) end = column.dbName.rfind(')');
    return end == std::string_view::npos ? column.dbName : column.dbName.substr(end + 1);
}

PZV_TABLECOLUMN ReadColumn(const ZVE_COLUMN& column, std::size_t number) {
    PZV_TABLECOLUMN read;
    read.name = column.name;
    if (read.name.empty()) read.name = std::to_string(number).append("=").append(ShortName(column));
    read.dbName = column.dbName;
    read.validation = column.validation;
    read.validationMessage = column.validationMessage;
    read.initial = column.initial;
    read.computeExpression = column.computeExpression;
    read.values = column.values;
    read.length = column.length;
    read.type = column.type;
    read.decimals = column.decimals;
    read.key = column.key;
    read.update = column.update;
    read.criteriaDialog = column.criteriaDialog;
    read.identity = column.identity;
    read.updateWhereClause = column.updateWhereClause;
    return read;
}

PZV_UPDATEMETHOD ReadMethod(const ZVE_UPDATEMETHOD& method) {
    return {std::string(method.procedure), method.arguments};
}

}  // namespace

PZV_TABLEDEF pzvReadTableDefinition(const ZVE_OBJECT* object) {
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(object);
    PZV_TABLEDEF table;
    table.dataSource = header.dataSource;
    table.retrieve = header.retrieve;
    table.language = header.language;
    table.updateTable = header.updateTable;
    table.filter = header.filter;
    table.savedRows = header.savedRows;
    table.sort = header.sort;
    table.arguments = header.arguments;
    table.crosstabData.assign(header.crosstabData.begin(), header.crosstabData.end());
    table.updateWhere = header.updateWhere;
    table.updateKeyInPlace = header.updateKeyInPlace;
    table.retrieveAsNeeded = header.retrieveAsNeeded;
    table.storedOnDisk = header.storedOnDisk;
    table.updateMethod = ReadMethod(header.updateMethod);
    table.insertMethod = ReadMethod(header.insertMethod);
    table.deleteMethod = ReadMethod(header.deleteMethod);
    for (const ZVE_COLUMN& column : zveGetColumns(object))
        table.columns.push_back(ReadColumn(column, table.columns.size() + 1));
    return table;
}
